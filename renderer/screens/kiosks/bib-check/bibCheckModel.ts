import type { Participant } from '../../../domain/generated/records';
import {
  DEFAULT_SCREEN_COLUMNS,
  SCREEN_COLUMN_OPTIONS,
  type ScreenColumn,
} from '../../../domain/rules/screenOptions';
import { listOf } from '../../screenEntry';
import { raceName, type NamedRace } from '../../screenNames';
import { formatStatusLabel } from '../kioskModel';

/** The fields of a kiosk with their labels, in its own order; the usual ones when it names none. */
export function kioskFieldsOf(configured: readonly string[] | null | undefined) {
  const optionsOf = (values: readonly string[]) =>
    [...new Set(values)].flatMap(
      (value) => SCREEN_COLUMN_OPTIONS.find((option) => option.value === value) ?? [],
    );
  const fields = optionsOf(listOf(configured));
  return fields.length > 0 ? fields : optionsOf(DEFAULT_SCREEN_COLUMNS);
}

export function readKioskFieldValue(
  field: ScreenColumn,
  participant: Participant,
  races: readonly NamedRace[] | null | undefined,
): string {
  if (field === 'race') return participant.race_token ? raceName(participant.race_token, races) : '';
  const text = participant[field]?.trim() ?? '';
  if (field === 'status') return formatStatusLabel(text);
  return field === 'country' ? text.toUpperCase() : text;
}
