import { hasSameLetters } from '../../renderer/domain/formats/nameCase';
import { isSameValue } from './recordChanges';
import type { StoredParticipant } from './records';

/** The labels of groups, or the codes of age groups. */
type Labels = ReadonlySet<string> | ReadonlyMap<string, unknown>;

const NONE: Labels = new Set();

/** The label that a text means: letter case and blanks make no other group. Where there is none, the text itself. */
export function asSpelledIn(labels: Labels, text: string): string {
  if (labels.has(text)) return text;
  return [...labels.keys()].find((label) => hasSameLetters(label, text)) ?? text;
}

/** Groups are looked up as they are written, so a participant's are written as the event's own. */
export function inEventSpelling(
  participant: StoredParticipant,
  { groups = NONE, ageGroups = NONE }: { groups?: Labels; ageGroups?: Labels },
): StoredParticipant {
  const { group_id, group_ids, age_group } = participant;
  const spelled = {
    group_id: group_id && asSpelledIn(groups, group_id),
    group_ids: group_ids && [...new Set(group_ids.map((label) => asSpelledIn(groups, label)))],
    age_group: age_group && asSpelledIn(ageGroups, age_group),
  };
  const isSame = isSameValue({ group_id, group_ids, age_group }, spelled);
  return isSame ? participant : { ...participant, ...spelled };
}
