/*
 * Checks the validation and conversion rules of the new event form. The table cases each change
 * one field of a valid sample, so an expected message can come only from that field.
 */
import { describe, expect, it } from 'vitest';
import { emptyEventDetails, toNewEvent, validateNewEventDetails } from './createEventModel';

/**
 * 2024 is a leap year, so this date is valid. The same day in 2025 is among the rejected cases.
 */
const good = { ...emptyEventDetails, eventName: 'City Run', eventDate: '29.02.2024' };

describe('new event form', () => {
  // Name limits apply to the trimmed text: ' ab' counts as 2 characters and fails, while 50
  // letters and a trailing space pass. '31.04.2025' has the right format, but April has 30 days,
  // so it gets the second date message.
  it.each([
    { change: { eventName: '   ' }, message: 'Event name is required' },
    { change: { eventName: 'ab' }, message: 'Event name must have at least 3 letters' },
    { change: { eventName: ' ab' }, message: 'Event name must have at least 3 letters' },
    { change: { eventName: `${'x'.repeat(50)} ` }, message: '' },
    { change: { eventName: 'x'.repeat(51) }, message: 'Event name cannot exceed 50 letters' },
    { change: { eventEdition: 'x'.repeat(20) }, message: '' },
    { change: { eventEdition: 'x'.repeat(21) }, message: 'Edition cannot exceed 20 letters' },
    { change: { eventDate: ' ' }, message: 'Start date is required' },
    { change: { eventDate: '01.04.202' }, message: 'Invalid date format. Use dd.mm.yyyy' },
    { change: { eventDate: '31.04.2025' }, message: 'Invalid date' },
    { change: { eventDate: '29.02.2025' }, message: 'Invalid date' },
  ])('reports "$message" for $change', ({ change, message }) => {
    const { isValid, messages } = validateNewEventDetails({ ...good, ...change });
    expect(isValid).toBe(message === '');
    // Compares the whole list of non-empty messages, so an unexpected error on another field also
    // fails the test.
    expect(Object.values(messages).filter(Boolean)).toEqual(message ? [message] : []);
  });

  it('reports the errors of all fields together', () => {
    const { messages } = validateNewEventDetails(emptyEventDetails);
    expect(messages).toMatchObject({
      eventName: 'Event name is required',
      eventDate: 'Start date is required',
    });
  });

  it('removes spaces around the name and location before sending them', () => {
    expect(toNewEvent({ ...good, eventName: ' City Run', eventLocation: ' Rio ' })).toEqual({
      name: 'City Run',
      edition: '',
      location: 'Rio',
      start_date: '2024-02-29',
    });
    // A location of spaces only has to become null, not an empty string.
    expect(toNewEvent({ ...good, eventLocation: '  ' }).location).toBeNull();
  });
});
