import { inCapitals } from '../formats/nameCase';
import type { GenderMapping } from '../generated/records';

export interface MappedGender {
  isMale: boolean;
  isFemale: boolean;
  /**
   * The event's own word for the gender: the first word in its list, in capitals. If no word matches, this is the
   * original value.
   */
  mappedValue: string | null | undefined;
}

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

export function hasWordForBoth(mapping: GenderMapping): boolean {
  const female = mappedValues(mapping.value_for_female);
  return mappedValues(mapping.value_for_male).some((word) => female.includes(word));
}

/** Cached, so that each list is split only once. */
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

/** Converts to capitals, because "KADIN" in lower case would not match the event's own "kadın". */
function normalizedText(value: unknown): string {
  return inCapitals(String(value ?? '').trim());
}
