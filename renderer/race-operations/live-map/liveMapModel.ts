/*
 * Decides which participants the live map shows and how they and the checkpoints are labeled. The
 * leaders are sorted first, then the display mode chooses from them, and the extra bibs are added
 * last, on top of that choice. The functions keep nothing between calls and take the translate
 * function as an argument, so they also work outside React.
 */
import type { LiveTrackingCheckpoint, Translate } from '../../domain/course/trackingCheckpoints';
import { isFinish } from '../../domain/course/trackingCheckpoints';
import { MISSING_TEXT, missingLast, type LiveTrackingLeader } from '../../domain/course/trackingLeaders';
import type { GenderMapping } from '../../domain/generated/records';
import { CFG } from '../../domain/rules/domainConstants';
import { mapGenderValue } from '../../domain/rules/genderMapping';

/**
 * The keys are the valid display modes: the type, the choices in the panel and the check of the
 * kept tab state all derive from them. A new mode also needs a branch in chosenByMode, or it falls
 * through to the top ten.
 */
export const DISPLAY_MODE_LABELS = {
  head_overall: 'Top 10 overall',
  head_gender: 'Top 5 by gender',
  head_age_group: 'Age-group leaders',
  distribution: 'Race distribution',
};
export type LiveMapDisplayMode = keyof typeof DISPLAY_MODE_LABELS;

const MAX_EXTRA_BIBS = 5;
/**
 * The length sets the limit per gender, because a sixth place finds no ordinal and is dropped.
 */
const ORDINALS = ['First', 'Second', 'Third', 'Fourth', 'Fifth'];

export interface LiveMapTrackedParticipant {
  leader: LiveTrackingLeader;
  eyebrowLabel?: string;
  roleChipLabel?: string;
  showPosition?: boolean;
}

interface Selection {
  leaders: readonly LiveTrackingLeader[];
  displayMode: LiveMapDisplayMode;
  extraBibs: readonly string[];
  genderMapping: GenderMapping | null | undefined;
  t: Translate;
}

/**
 * Empty parts turn into empty arrays, which flatMap removes. The cut to five comes before
 * duplicates are removed, so "1,1,2,3,4,5" gives 1, 2, 3 and 4.
 */
export function parseExtraBibs(text: string): string[] {
  const bibs = text.split(',').flatMap((part) => part.trim().toUpperCase() || []);
  return [...new Set(bibs.slice(0, MAX_EXTRA_BIBS))];
}

/** Returns the selected participants in race order. */
export function selectLiveMapParticipants(selection: Selection): LiveMapTrackedParticipant[] {
  const { extraBibs, t } = selection;
  // Sorts a copy, because sort works in place and the list belongs to the caller. The steps below
  // rely on this order, since they take whoever comes first.
  const leaders = [...selection.leaders].sort(
    (a, b) =>
      missingLast(a.position) - missingLast(b.position) || a.courseDistanceMeters - b.courseDistanceMeters,
  );
  // Keyed by the leader object itself. This works because sorting copies the list but not the
  // leaders in it.
  const chosen = new Map(chosenByMode({ ...selection, leaders }).map((each) => [each.leader, each]));
  for (const leader of leaders
    .filter(({ bib }) => extraBibs.includes(bib.toUpperCase()))
    .slice(0, MAX_EXTRA_BIBS)) {
    // The entry from the display mode is spread first, so a race leader who is also added by bib
    // keeps the role chip and loses only the eyebrow label.
    chosen.set(leader, {
      ...chosen.get(leader),
      leader,
      eyebrowLabel: t('Selected participant'),
      showPosition: true,
    });
  }
  // Walks the sorted list instead of the map, where added bibs would stand at the end. Leaders
  // without an entry give an empty array and vanish.
  return leaders.flatMap((leader) => chosen.get(leader) ?? []);
}

function chosenByMode(selection: Selection): LiveMapTrackedParticipant[] {
  const { leaders, displayMode, t } = selection;
  if (displayMode === 'head_gender') return firstOfEachGender(selection);
  if (displayMode === 'head_age_group') {
    // The first leader seen of each age group gets place 0 and stays. Leaders without an age group
    // count together as one group.
    const nextPlace = placeCounter();
    return leaders
      .filter(({ ageGroup }) => nextPlace(ageGroup) === 0)
      .map((leader) => ({ leader, eyebrowLabel: `${leader.ageGroup ?? t('No age-group')} ${t('leader')}` }));
  }
  if (displayMode === 'distribution') {
    const last = leaders.length - 1;
    const roles = [
      { roleChipLabel: t('Race leader') },
      { eyebrowLabel: t('Mid pack'), showPosition: true },
      { eyebrowLabel: t('Race tail'), showPosition: true },
    ];
    // With twelve leaders, last is 11 and the indexes are 0, 5 and 11. With none, nothing is found
    // and the result is empty; with one, the Set reduces three equal picks to a single race
    // leader.
    const three = [0, Math.floor(last / 2), last].flatMap((index) => leaders[index] ?? []);
    return [...new Set(three)].map((leader, index) => ({ leader, ...roles[index] }));
  }
  return leaders.slice(0, 10).map((leader, index) => ({
    leader,
    eyebrowLabel: index < 3 ? t('Overall leader pack') : undefined,
    roleChipLabel: index === 0 ? t('Race leader') : undefined,
    showPosition: index > 0,
  }));
}

function firstOfEachGender({ leaders, genderMapping, t }: Selection): LiveMapTrackedParticipant[] {
  const nextPlace = placeCounter();
  return leaders.flatMap((leader) => {
    const gender = leader.gender ?? 'OTHER';
    const { isFemale, isMale } = mapGenderValue(genderMapping, gender);
    // False when the gender maps to neither. Then the raw value in upper case forms the group, and
    // the label says participant.
    const known = isFemale ? 'Female' : isMale && 'Male';
    const ordinal = ORDINALS[nextPlace((known || gender).toUpperCase())];
    return ordinal ? { leader, eyebrowLabel: `${ordinal} ${t(known || 'participant').toLowerCase()}` } : [];
  });
}

/**
 * Counts places per group from 0: M, M, F gives 0, 1, 0. Each call moves the count on, so call it
 * exactly once per leader and in race order.
 */
function placeCounter() {
  const counts = new Map<string | null, number>();
  return (group: string | null) => {
    const place = counts.get(group) ?? 0;
    counts.set(group, place + 1);
    return place;
  };
}

/**
 * A missing bib is stored as a placeholder text, which must not appear behind the number sign.
 */
export function participantTitle({ bib, name }: LiveTrackingLeader): string {
  return bib === MISSING_TEXT ? name : `#${bib} ${name}`;
}

/** Returns the tag for a checkpoint's label, and the short code for its tooltip. */
export function checkpointRole(checkpoint: LiveTrackingCheckpoint, t: Translate) {
  // The first match wins, so a start or finish that also has a lap number is not shown as a lap.
  // Lap 2 gets the code I2; a checkpoint with order 2 and no lap gets C3, as the shown number is
  // one higher.
  const { splitType, lapId, order } = checkpoint;
  if (splitType === 'START' || lapId === CFG.LAP_START) return { tag: t('START'), code: 'S' };
  if (isFinish(checkpoint)) return { tag: t('FINISH'), code: 'F' };
  if (lapId !== null && lapId > 0) return { tag: t('L{{value}}', { value: lapId }), code: `I${lapId}` };
  return { tag: t('CP {{value}}', { value: order + 1 }), code: `C${order + 1}` };
}
