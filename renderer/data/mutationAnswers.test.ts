import { describe, expect, it } from 'vitest';
import { isMutationSuccess, isSaved, parseJsonAnswer } from './mutationAnswers';

describe('mutation answers', () => {
  it.each([
    { answer: 'SUCCESS', done: true, saved: true },
    { answer: 'NothingToSave', done: false, saved: true },
    { answer: 'EVENT_NOT_FOUND', done: false, saved: false },
    { answer: '', done: false, saved: false },
    { answer: null, done: false, saved: false },
    { answer: undefined, done: false, saved: false },
  ])('$answer: done $done, saved $saved', ({ answer, done, saved }) => {
    expect(isMutationSuccess(answer)).toBe(done);
    expect(isSaved(answer)).toBe(saved);
  });
});

describe('parseJsonAnswer', () => {
  it.each([
    { name: 'JSON text', value: '{"items":[1]}', data: { items: [1] } },
    { name: 'a decoded record', value: { items: [1] }, data: { items: [1] } },
    { name: 'a list', value: '[1]', data: [1] },
    { name: 'broken text', value: '{"items":', data: null },
    { name: 'the text null', value: 'null', data: null },
    { name: 'a number as text', value: '12', data: null },
    { name: 'a number', value: 12, data: null },
    { name: 'nothing', value: undefined, data: null },
  ])('$name', ({ value, data }) => {
    expect(parseJsonAnswer(value)).toEqual(data);
  });
});
