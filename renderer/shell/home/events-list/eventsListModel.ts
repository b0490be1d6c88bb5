import { addDays, endOfISOWeek, isSameDay, isValid, parseISO, startOfDay } from 'date-fns';
import { stripTimeZone } from '../../../domain/formats/stripTimeZone';
import type { EventSummary } from '../../../domain/generated/records';

export const EVENT_FILTERS = ['ALL', 'DRAFT', 'PUBLISHED'] as const;
export type EventFilter = (typeof EVENT_FILTERS)[number];
export type UpcomingLabel = 'Today' | 'This week';

export function eventStatus({ status }: EventSummary): string {
  return status || 'DRAFT';
}

/** Returns the start in the event's local time. A time zone in `start_date` is ignored. */
export function eventStartDate({ start_date }: EventSummary): Date | null {
  const date = parseISO(stripTimeZone(start_date));
  return isValid(date) ? date : null;
}

/** Returns a label such as "Today" for a published event that starts soon, otherwise null. */
export function upcomingEventLabel(event: EventSummary, now: Date): UpcomingLabel | null {
  const start = eventStatus(event) === 'PUBLISHED' ? eventStartDate(event) : null;
  if (!start) return null;
  if (isSameDay(start, now)) return 'Today';
  const isLaterThisWeek = start >= startOfDay(addDays(now, 1)) && start <= endOfISOWeek(now);
  return isLaterThisWeek ? 'This week' : null;
}

/** Returns the listed events, the latest first. Events without a date come last. */
export function listEvents(response: readonly (EventSummary | null)[] | null | undefined): EventSummary[] {
  const startTime = (event: EventSummary) => eventStartDate(event)?.getTime() ?? 0;
  return (response ?? [])
    .filter((event): event is EventSummary => event !== null && event.status !== 'UNLISTED')
    .sort((first, second) => startTime(second) - startTime(first));
}

export function countEvents(events: readonly EventSummary[], filter: EventFilter): number {
  return events.filter((event) => passesFilter(event, filter)).length;
}

export function findEvents(
  events: readonly EventSummary[],
  filter: EventFilter,
  search: string,
): EventSummary[] {
  const searchText = search.trim().toLowerCase();
  return events.filter((event) => {
    const text = [event.name, event.edition, event.start_date].filter(Boolean).join(' ').toLowerCase();
    return passesFilter(event, filter) && text.includes(searchText);
  });
}

function passesFilter(event: EventSummary, filter: EventFilter): boolean {
  return filter === 'ALL' || eventStatus(event) === filter;
}

/** Returns translation keys that depend on how soon the next event starts. */
export function eventsHeading(
  events: readonly EventSummary[],
  now: Date,
): { title: string; tagline: string } {
  const labels = events.map((event) => upcomingEventLabel(event, now));
  if (labels.includes('Today')) {
    return {
      title: 'It’s race day!',
      tagline: 'Open your event to manage live timing, results, and race-day operations.',
    };
  }
  if (labels.includes('This week')) {
    return {
      title: 'Race week is here!',
      tagline: 'Review your race setup, sync your data, and prepare your timing workflow.',
    };
  }
  return { title: 'Your events', tagline: 'Pick up where you left off, or create a new event.' };
}
