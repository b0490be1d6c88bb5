/*
 * Tests which participants each display mode selects and how they are labeled. The leaders are
 * passed in reverse, so the expected order also proves that the selection sorts them itself.
 */
import { expect, it } from 'vitest';
import type { LiveTrackingLeader } from '../../domain/course/trackingLeaders';
import { parseExtraBibs, selectLiveMapParticipants, type LiveMapDisplayMode } from './liveMapModel';

/**
 * Twelve leaders whose bib equals their position: 3 and 9 are female, 8 is neither male nor
 * female, and 1 to 4 share an age group.
 */
const leaders = [...'MMFMMMMXFMMM'].map(
  (gender, index) =>
    ({
      bib: String(index + 1),
      position: index + 1,
      gender,
      ageGroup: index < 4 ? 'U30' : null,
    }) as LiveTrackingLeader,
);
const genderMapping = { value_for_male: 'M', value_for_female: 'F' };
const select = (displayMode: LiveMapDisplayMode, extraBibs: string[] = []) =>
  selectLiveMapParticipants({
    leaders: [...leaders].reverse(),
    displayMode,
    extraBibs,
    genderMapping,
    t: (key) => key,
  });

// For head_gender, the men 1, 2, 4, 5 and 6 fill all five places, so 7 is left out, while 8 is the
// first of its own group.
it.each([
  ['head_overall', '1 2 3 4 5 6 7 8 9 10', undefined],
  ['head_gender', '1 2 3 4 5 6 8 9', 'Second female'],
  ['head_age_group', '1 5', 'No age-group leader'],
  ['distribution', '1 6 12', 'Race tail'],
] as const)('selects the participants of the display mode %s', (mode, bibs, lastEyebrow) => {
  const chosen = select(mode);
  expect([chosen.map(({ leader }) => leader.bib).join(' '), chosen.at(-1)?.eyebrowLabel]).toEqual([
    bibs,
    lastEyebrow,
  ]);
});

// The repeated 1 uses up one of the five places, so 10 is cut off. A5 and 99 match no leader and
// add nothing.
it('keeps the "Race leader" label when participants are added by bib', () => {
  const bibs = parseExtraBibs(' 1, 7,1,,a5, 99, 10');
  expect(bibs).toEqual(['1', '7', 'A5', '99']);
  expect(select('distribution', bibs)).toMatchObject([
    { roleChipLabel: 'Race leader', eyebrowLabel: 'Selected participant', showPosition: true },
    { eyebrowLabel: 'Mid pack' },
    { leader: { bib: '7' } },
    { eyebrowLabel: 'Race tail' },
  ]);
});
