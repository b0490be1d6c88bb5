import {
  combineDateAndTime,
  formatDateValue,
  isValidDdmmyyyy,
  isValidTimeOfDay,
  parseToLocalIso,
} from '../../domain/formats/dates';

/** DD.MM.YYYY and HH:MM:SS, as the operator types them. */
export interface StartFields {
  date: string;
  time: string;
}

export const EMPTY_START: StartFields = { date: '', time: '' };

/** A `Date` is shown in this computer's time zone. */
export function toStartFields(start: string | Date | null | undefined): StartFields {
  const text = parseToLocalIso(start);
  return text ? { date: formatDateValue(text, 'DD.MM.YYYY') ?? '', time: text.slice(11, 19) } : EMPTY_START;
}

export function isSameStart(a: StartFields, b: StartFields): boolean {
  return a.date === b.date && a.time === b.time;
}

export function isToday({ date }: StartFields): boolean {
  return date === toStartFields(new Date()).date;
}

/** The message of a valid field is empty. */
export function startErrors({ date, time }: StartFields): StartFields {
  return {
    date: isValidDdmmyyyy(date) ? '' : 'Invalid date format. Use DD.MM.YYYY',
    time: isValidTimeOfDay(time) ? '' : 'Invalid time format. Use HH:MM:SS (24-hour)',
  };
}

export function startTimestamp({ date, time }: StartFields): string {
  return combineDateAndTime(date, time);
}
