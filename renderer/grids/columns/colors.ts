import { getContrastRatio, type Theme } from '@mui/material/styles';
import type { GenderMapping } from '../../domain/generated/records';
import { mapGenderValue } from '../../domain/rules/genderMapping';

export function processPassingsColor(processPassings: unknown, { palette }: Theme): string | undefined {
  const colors = palette.processPassingsStatusColors;
  if (processPassings === false || processPassings == null) return colors.disabled;
  return processPassings === true ? colors.enabled : undefined;
}

export function rankColor(rank: number | null | undefined, { palette }: Theme): string {
  const { first, second, third, fourth, fifth, neutral } = palette.rankColors;
  return [first, second, third, fourth, fifth][Number(rank) - 1] ?? neutral;
}

export function getParticipantGenderColor(
  genderMapping: GenderMapping | null | undefined,
  participant: { gender?: string | null } | null | undefined,
  { palette }: Theme,
  maleColor: string = palette.text.primary,
): string {
  if (!genderMapping || !participant) return palette.text.primary;
  const { isFemale, isMale } = mapGenderValue(genderMapping, participant.gender);
  if (isFemale) return palette.genderColors.female;
  return isMale ? maleColor : palette.genderColors.noGender;
}

const textColors = new Map<string, string>();

/**
 * Returns black or white, whichever is legible. Returns undefined for translucent backgrounds, where the normal text
 * colour is legible.
 */
export function textColorOn(background: string | undefined): string | undefined {
  if (!background?.startsWith('#')) return undefined;
  const color = textColors.get(background) ?? (getContrastRatio(background, '#fff') >= 3 ? '#fff' : '#000');
  textColors.set(background, color);
  return color;
}
