/*
 * Pins down the rules of the events list: the label for events that start soon, the order and
 * filtering of rows, and the heading. The dates now are passed in, so the results do not depend on
 * the day the tests run.
 */
import { describe, expect, it } from 'vitest';
import { countEvents, eventsHeading, findEvents, listEvents, upcomingEventLabel } from './eventsListModel';

/**
 * The name doubles as the token, and the status is published unless a test says otherwise.
 */
const event = (name: string | null, start_date: string | null, status: string | null = 'PUBLISHED') => ({
  event_token: name,
  name,
  edition: null,
  status,
  start_date,
});

describe('upcomingEventLabel', () => {
  const MONDAY = new Date('2026-06-08T10:00:00');
  const SUNDAY = new Date('2026-06-14T10:00:00');

  // The week ends on Sunday and is not a span of seven days: from Monday the 8th, the 14th at
  // 23:59 is 'This week' but the 15th at 00:00 is not. From Sunday the 14th, even the next day has
  // no label.
  it.each([
    { name: 'earlier today', start: '2026-06-08T07:00:00Z', now: MONDAY, label: 'Today' },
    { name: 'today without a time', start: '2026-06-08', now: MONDAY, label: 'Today' },
    { name: 'yesterday', start: '2026-06-07T23:59:00', now: MONDAY, label: null },
    { name: 'next Sunday if today is Monday', start: '2026-06-14T23:59:00', now: MONDAY, label: 'This week' },
    { name: 'next Monday if today is Monday', start: '2026-06-15T00:00:00', now: MONDAY, label: null },
    { name: 'tomorrow if today is Sunday', start: '2026-06-15T09:00:00', now: SUNDAY, label: null },
    { name: 'no date', start: null, now: MONDAY, label: null },
  ])('labels an event by how soon it starts ($name): $label', ({ start, now, label }) => {
    expect(upcomingEventLabel(event('A', start), now)).toBe(label);
    // The same dates give no label to a draft.
    expect(upcomingEventLabel(event('A', start, 'DRAFT'), now)).toBeNull();
  });
});

describe('events list', () => {
  // Six entries become four: the null and the 'UNLISTED' event are dropped. A date that cannot be
  // parsed, such as 'soon', stays in the list and sorts last with the undated one.
  const events = listEvents([
    event('Undated', null, null),
    event('Old', '2024-05-01'),
    null,
    event('Hidden', '2026-01-01', 'UNLISTED'),
    event('New', '2026-05-01', 'DRAFT'),
    event('Broken', 'soon'),
  ]);
  const names = (list: typeof events) => list.map(({ name }) => name);

  it('lists the latest event first', () => {
    expect(names(events)).toEqual(['New', 'Old', 'Undated', 'Broken']);
  });

  it('finds events by status and search text', () => {
    expect(countEvents(events, 'ALL')).toBe(4);
    // 'Undated' has a null status and is still found as a draft.
    expect(names(findEvents(events, 'DRAFT', ''))).toEqual(['New', 'Undated']);
    // The spaces are ignored, and 2024 matches through the start date, as the name does not
    // contain it.
    expect(names(findEvents(events, 'ALL', ' 2024 '))).toEqual(['Old']);
    expect(findEvents(events, 'PUBLISHED', 'new')).toEqual([]);
  });

  it('chooses a heading that shows how soon the next published event starts', () => {
    const now = new Date('2024-05-01T12:00:00');
    expect(eventsHeading(events, now).title).toBe('It’s race day!');
    expect(eventsHeading(events, new Date('2024-04-30T12:00:00')).title).toBe('Race week is here!');
    // 'New' starts on this very day but is a draft, so the heading stays neutral.
    expect(eventsHeading(events, new Date('2026-05-01T12:00:00')).title).toBe('Your events');
  });
});
