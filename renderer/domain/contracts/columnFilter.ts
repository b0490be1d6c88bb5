import { searchText } from '../formats/searchText';
import type { ColumnFilterInput, ColumnFilterItemInput, Participant } from '../generated/records';
import { getParticipantGroupIds } from '../rules/participantGroupRules';

type TextTest = (text: string) => boolean;

const TESTS: Record<string, (text: string, wanted: string) => boolean> = {
  contains: (text, wanted) => text.includes(wanted),
  doesNotContain: (text, wanted) => !text.includes(wanted),
  equals: (text, wanted) => text === wanted,
  startsWith: (text, wanted) => text.startsWith(wanted),
  endsWith: (text, wanted) => text.endsWith(wanted),
};
/**
 * Some fields contain several values, such as a participant's groups. With these operators, every value has to match.
 * With all other operators, one matching value is enough.
 */
const MATCH_ALL_OPERATORS = ['isEmpty', 'doesNotContain', 'doesNotEqual'];

/**
 * Returns a function that tests a string, ignoring letter case and accents. Returns null if the operator needs a value
 * and none has been entered.
 */
export function textTest(operator: string, values: readonly string[]): TextTest | null {
  if (operator === 'isEmpty') return (text) => text === '';
  if (operator === 'isNotEmpty') return (text) => text !== '';
  const wanted = values.map((value) => searchText(value.trim())).filter((value) => value !== '');
  const [first] = wanted;
  if (first === undefined) return null;
  if (operator === 'isAnyOf') return (text) => wanted.includes(searchText(text));
  if (operator === 'doesNotEqual') return (text) => !wanted.includes(searchText(text));
  const matches = TESTS[operator];
  return matches ? (text) => matches(searchText(text), first) : null;
}

function textsOf(participant: Participant, { field, is_custom }: ColumnFilterItemInput): string[] {
  if (is_custom) {
    return [participant.custom_fields?.find(({ field_name }) => field_name === field)?.value ?? ''];
  }
  if (field === 'group_id') return getParticipantGroupIds(participant);
  if (field === 'participant_status') return [participant.participant_status ?? participant.status ?? ''];
  return [String(participant[field as keyof Participant] ?? '')];
}

/**
 * For grids of other records, such as passings, `ownTexts` provides the values of the grid's own columns. The values of
 * all other columns come from the participant.
 */
export function columnFilter(
  filter: ColumnFilterInput | null | undefined,
): (participant: Participant, ownTexts?: Readonly<Record<string, string | null>>) => boolean {
  const tests = (filter?.items ?? []).flatMap((item) => {
    const test = textTest(item.operator, item.values ?? []);
    return test ? [{ item, test, mustMatchAll: MATCH_ALL_OPERATORS.includes(item.operator) }] : [];
  });
  if (tests.length === 0) return () => true;
  return (participant, ownTexts = {}) => {
    const passes = ({ item, test, mustMatchAll }: (typeof tests)[number]) => {
      const isOwn = !item.is_custom && item.field in ownTexts;
      const texts = isOwn ? [ownTexts[item.field] ?? ''] : textsOf(participant, item);
      const candidates = texts.length > 0 ? texts : [''];
      return mustMatchAll ? candidates.every(test) : candidates.some(test);
    };
    return filter?.match_any ? tests.some(passes) : tests.every(passes);
  };
}
