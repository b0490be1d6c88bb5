import type { Participant } from '../../../domain/generated/records';
import type { ScreenColumn } from '../../../domain/contracts/screenOptions';
import { raceName, type NamedRace } from '../../screenNames';
import { formatStatusLabel } from '../kioskModel';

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
