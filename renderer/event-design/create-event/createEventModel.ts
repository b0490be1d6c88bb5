/*
 * Validates the text typed for a new event and converts it to the record that is sent. Messages
 * have the same shape as the values, with an empty string where there is no problem. toNewEvent
 * checks nothing itself, so validation has to pass before it is called.
 */
import { ddmmyyyyToIsoDate, isValidDdmmyyyy } from '../../domain/formats/dates';
import type { NewEventInput } from '../../domain/generated/records';

export interface NewEventDetails {
  eventName: string;
  eventEdition: string;
  /** DD.MM.YYYY */
  eventDate: string;
  eventLocation: string;
}

/**
 * Serves both as the blank form and as the set of messages without errors.
 */
export const emptyEventDetails: Readonly<NewEventDetails> = {
  eventName: '',
  eventEdition: '',
  eventDate: '',
  eventLocation: '',
};

export function validateNewEventDetails(details: NewEventDetails): {
  isValid: boolean;
  messages: NewEventDetails;
} {
  const messages = {
    ...emptyEventDetails,
    eventName: nameProblem(details.eventName),
    eventEdition: details.eventEdition.length > 20 ? 'Edition cannot exceed 20 letters' : '',
    eventDate: dateProblem(details.eventDate),
  };
  return { isValid: Object.values(messages).every((message) => message === ''), messages };
}

function nameProblem(typed: string): string {
  const name = typed.trim();
  if (!name) return 'Event name is required';
  if (name.length < 3) return 'Event name must have at least 3 letters';
  return name.length > 50 ? 'Event name cannot exceed 50 letters' : '';
}

export function dateProblem(date: string): string {
  if (!date.trim()) return 'Start date is required';
  // The format is tested before the calendar: '1.4.2025' stops here, while '31.04.2025' gets
  // through and fails in the next step.
  if (!/^\d{2}\.\d{2}\.\d{4}$/.test(date)) return 'Invalid date format. Use dd.mm.yyyy';
  return isValidDdmmyyyy(date) ? '' : 'Invalid date';
}

/**
 * The name and location are trimmed, but the edition is passed on as typed.
 */
export function toNewEvent(details: NewEventDetails): NewEventInput {
  return {
    name: details.eventName.trim(),
    edition: details.eventEdition,
    location: details.eventLocation.trim() || null,
    start_date: ddmmyyyyToIsoDate(details.eventDate),
  };
}
