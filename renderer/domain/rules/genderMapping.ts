import { inCapitals } from '../formats/nameCase';
import type { GenderMapping } from '../generated/records';

export interface MappedGender {
  isMale: boolean;
  isFemale: boolean;
  /** The event's own value for the gender: the first of its list in capitals, else the text as given. */
  mappedValue: string | null | undefined;
}

/** Whether the event counts a gender text as male or female. */
export function mapGenderValue(
  mapping: GenderMapping | null | undefined,
  gender: string | null | undefined,
): MappedGender {
  const value = normalizedText(gender);
  const male = mappedValues(mapping?.value_for_male);
  const female = mappedValues(mapping?.value_for_female);
  const isMale = male.includes(value);
  const isFemale = female.includes(value);
  const matching = isMale ? male : isFemale ? female : [];
  return { isMale, isFemale, mappedValue: matching[0] ?? gender };
}

/** Whether a word would count as male and as female at once. */
export function hasWordForBoth(mapping: GenderMapping): boolean {
  const female = mappedValues(mapping.value_for_female);
  return mappedValues(mapping.value_for_male).some((word) => female.includes(word));
}

/** The entries of a comma-separated list as they are compared; each list is split once. */
export function mappedValues(list: string | null | undefined): readonly string[] {
  const text = list ?? '';
  const known = splitLists.get(text);
  if (known) return known;

  const values = text
    .split(',')
    .map(normalizedText)
    .filter((entry) => entry !== '');
  splitLists.set(text, values);
  return values;
}

const splitLists = new Map<string, readonly string[]>();

/** In capitals, which the mapped value has: small letters would part KADIN from the event's own "kadın". */
function normalizedText(value: unknown): string {
  return inCapitals(String(value ?? '').trim());
}
