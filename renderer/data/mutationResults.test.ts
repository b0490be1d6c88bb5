import { describe, expect, it } from 'vitest';
import { isMutationSuccess, isSaved, isSuccessfulMutationResult, parseJsonObject } from './mutationResults';

describe('mutation results', () => {
  it.each([
    { answer: 'SUCCESS', done: true, saved: true },
    { answer: 'NothingToSave', done: false, saved: true },
    { answer: 'EVENT_NOT_FOUND', done: false, saved: false },
    { answer: '', done: false, saved: false },
    { answer: null, done: false, saved: false },
    { answer: undefined, done: false, saved: false },
  ])('detects whether a mutation succeeded and its data was saved: $answer', ({ answer, done, saved }) => {
    expect(isMutationSuccess(answer)).toBe(done);
    expect(isSaved(answer)).toBe(saved);
  });
});

it.each([
  { answer: 'SUCCESS', done: true },
  { answer: 3, done: true },
  { answer: '3', done: true },
  { answer: 0, done: false },
  { answer: '0', done: false },
  { answer: 'success', done: false },
  { answer: '', done: false },
  { answer: null, done: false },
])('accepts "SUCCESS" or a positive number of changed participants: $answer', ({ answer, done }) => {
  expect(isSuccessfulMutationResult(answer)).toBe(done);
});

describe('parseJsonObject', () => {
  it.each([
    { name: 'JSON text', value: '{"items":[1]}', data: { items: [1] } },
    { name: 'a decoded record', value: { items: [1] }, data: { items: [1] } },
    { name: 'a list', value: '[1]', data: [1] },
    { name: 'broken text', value: '{"items":', data: null },
    { name: 'the text null', value: 'null', data: null },
    { name: 'a number as text', value: '12', data: null },
    { name: 'a number', value: 12, data: null },
    { name: 'undefined', value: undefined, data: null },
  ])('returns null unless the value is an object or a list: $name', ({ value, data }) => {
    expect(parseJsonObject(value)).toEqual(data);
  });
});
