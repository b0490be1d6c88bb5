/*
 * Checks that the views of an event agree with its results pages. `beforeAll` builds one race day
 * with a classical race R and a lap race T, feeds it readings and statuses, and keeps the results
 * by bib in `resultsByBib`. The functions in `VIEWS` reduce one view each to bibs, times and
 * places, which are then compared with that map. Most tests share this race day. The last two
 * change its readings and statuses, so they have to stay behind those that expect the first
 * results.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { formatRaceTime } from '../../renderer/domain/formats/formatRaceTime';
import type { EventScreen, RaceRankings } from '../../renderer/domain/generated/records';
import type { ProgressRow } from '../../renderer/domain/results/classicalProgress';
import { findPacked } from '../../renderer/domain/results/packedRecords';
import {
  preparePodiumRows,
  selectPodiumRows,
  type CompactPodiums,
} from '../../renderer/domain/results/podiumPlaces';
import {
  fieldOfScope,
  rankPathOfScope,
  type RankingScope,
} from '../../renderer/domain/results/rankingScopes';
import type {
  CheckpointInfoView,
  LastArrivalsView,
  PodiumsView,
  RaceCheckEntry,
  RaceCheckView,
  ScreenRanking,
  ShowcaseView,
} from '../../renderer/domain/results/screenViews';
import type { TeamCupState } from '../../renderer/domain/results/teamCupStandings';
import type { PublicationKind, PublicList } from '../../renderer/domain/contracts/publicLists';
import { createDefaultTeamCup } from '../../renderer/domain/rules/teamCup';
import type { StoredParticipant } from '../storage/records';
import { CLASSICAL, createRaceDay, LAPS } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';

// Every view must show the same status, time and place for a participant.

const man = (bib: string, age_group: string, more: Partial<StoredParticipant> = {}) => ({
  ...{ bib, name: `N${bib}`, gender: 'M', age_group, team: 'Owls' },
  ...more,
});
/**
 * Women are in another team than men, so the field has two teams to rank.
 */
const woman = (bib: string, more: Partial<StoredParticipant> = {}) =>
  man(bib, 'W40', { gender: 'F', team: 'Hens', ...more });
const rider = (bib: string) => man(bib, 'M30', { race_token: 'T' });

/**
 * The order of entry differs from that of the results: 11 stands before 9 and 13 before 12,
 * although each pair ties and is listed by bib, and 6 stands before 5, although 5 is faster
 * halfway. A view that merely keeps the order of entry fails.
 */
const FIELD = [
  man('11', 'M30'),
  man('9', 'M40'),
  man('13', 'M40'),
  man('12', 'M30'),
  man('14', 'M40'),
  man('15', 'M30', { penalty_or_reward_time_seconds: 120 }),
  man('16', 'M40'),
  man('17', 'M40'),
  man('18', 'M40'),
  man('19', 'M50', { group_id: 'W2' }),
  man('20', 'M50', { group_id: 'Pacers' }),
  woman('1'),
  woman('2', { group_id: 'Half' }),
  woman('3', { group_id: 'Half' }),
  woman('4', { group_id: 'Half' }),
  woman('6', { group_id: 'Half' }),
  woman('5', { group_id: 'Half' }),
  ...['31', '32', '33', '34', '35'].map(rider),
];

/**
 * Bib, time halfway and time at the finish. Everyone crosses the start mat half a minute after the gun, except the
 * participants in the later start wave.
 */
const READINGS = [
  ['11', '10:15:00', '10:30:30'],
  ['9', '10:15:10', '10:30:30'],
  ['13', '10:15:20', '10:31:30'],
  ['12', '10:15:20', '10:31:30'],
  ['14', '10:16:00', '10:32:50'],
  ['15', '10:14:00', '10:30:00'],
  ['16', '10:13:00', '10:28:30'],
  ['17', '10:13:10'],
  ['18', '10:18:00'],
  ['20', '10:14:30', '10:29:30'],
  ['1', '10:17:00', '10:34:30'],
  ['2', '10:18:00', '10:36:30'],
  ['3', '10:17:30', '10:38:30'],
  ['4', '10:16:30'],
  ['5', '10:17:45'],
  ['6', '10:18:30'],
].flatMap(([bib, half, finish]) => [
  `E${bib} S 10:00:30`,
  `E${bib} M ${half}`,
  ...(finish ? [`E${bib} F ${finish}`] : []),
]);
/**
 * Bib 19 has no reading at the start mat. Its 35:00 in the results runs from 10:10:00, when its
 * wave starts, to 10:45:00.
 */
const WAVE = ['E19 M 10:28:00', 'E19 F 10:45:00'];
/**
 * Laps are timed from the gun at 10:00:00. Bibs 31 and 32 tie with three laps in 6:00, although
 * their earlier laps differ. Bib 33 has the shorter time, 5:00, but only two laps, and so comes
 * third.
 */
const ROUNDS = [
  ['31', '10:02:00', '10:04:00', '10:06:00'],
  ['32', '10:01:50', '10:04:10', '10:06:00'],
  ['33', '10:02:30', '10:05:00'],
  ['34', '10:01:00', '10:02:10', '10:03:30'],
  ['35', '10:02:10', '10:04:30'],
].flatMap(([bib, ...times]) => times.map((time) => `E${bib} G ${time}`));

/**
 * Set after the readings. Bibs 16 and 34 are disqualified although they have fast times, 17 and 4
 * gave up after halfway, and 33 is a finisher with fewer laps than 31 and 32. Bib 35 gets no
 * status here, so it is still in the race.
 */
const STATUSES = {
  16: 'DSQ',
  17: 'DNF',
  4: 'DNF',
  34: 'DSQ',
  31: 'FINISH',
  32: 'FINISH',
  33: 'FINISH',
} as const;

let backend: TestBackend;
let day: Awaited<ReturnType<typeof createRaceDay>>;
/**
 * Filled once in `beforeAll` and not updated afterwards, so it still holds the first results while
 * the last tests change the race day. It lists race R first, then T, each in the order of its
 * results page.
 */
let resultsByBib: Map<string, Result>;

interface ResultRow {
  bib: string;
  participant_status: string;
  race_time_millis?: number;
  total_elapsed_time_millis?: number;
  rankings: RaceRankings;
  segments?: { name: string; segment_rank: number | null }[];
}
/**
 * What the other views are compared with. `time` is null for participants who haven't finished,
 * even if they have readings.
 */
interface Result {
  status: string;
  time: string | null;
  rankings: RaceRankings;
  segments: NonNullable<ResultRow['segments']>;
}

const read = async <Answer>(name: string, variables = {}) =>
  JSON.parse((await day.call(name, variables)) as string) as Answer;
/**
 * A time of 0 counts as no time, just like null or a missing one.
 */
const timeText = (millis: number | null | undefined) => (millis ? formatRaceTime(null, millis) : null);

beforeAll(async () => {
  backend = await startTestBackend();
  day = await createRaceDay(backend, { ...CLASSICAL, podium_top_n: 3 }, FIELD);
  const { races, segments } = day.store;
  const [classical] = races.values();
  // Adds race T as a copy of R with lap rules, and two groups with rankings of their own. The
  // segment `half` ends at mat M and decides the order within the group Half: bib 3 gets there in
  // 17:00, from 10:00:30 to 10:17:30, and leads the group, although 2 is faster at the finish.
  // Pacers have no overall, gender or age group place. All this is saved before the readings, so
  // they meet both races.
  day.store.save({
    put: {
      races: [{ ...classical!, ...LAPS, race_token: 'T', name: 'Laps' }],
      groups: [
        { label: 'Half', time_difference: 0 },
        { label: 'Pacers', ranking_exclusions: ['OVERALL', 'GENDER', 'AGE_GROUP'] },
      ],
      segments: [
        {
          ...segments.get('chip')!,
          segment_token: 'half',
          name: 'half',
          checkpoint_to: 'M',
          lap_to: 1,
          race_order_segment: false,
          race_order_override_group_ids: ['Half'],
        },
      ],
    },
  });
  await day.read(...READINGS, ...WAVE, ...ROUNDS);
  // Copies the participants as they are stored after the readings, so that this save changes
  // nothing but their status. Both status fields get the same value.
  const withStatuses = Object.entries(STATUSES).map(([bib, status]) => ({
    ...day.store.participants.get(bib)!,
    status,
    participant_status: status,
  }));
  day.store.save({ put: { participants: withStatuses } });

  const rows = await Promise.all(
    ['R', 'T'].map(async (race_token) => {
      // Without the non-finishers, bib 18 would be missing from the map: it is still running and
      // has no place in a group.
      const options = { race_token, include_non_finishers: true };
      return (await read<{ items: ResultRow[] }>('GetResultsByRacePage', options)).items;
    }),
  );
  resultsByBib = new Map(
    rows.flat().map((row) => {
      const isFinisher = row.participant_status === 'FINISH';
      // Rows without a race time fall back on the total elapsed time.
      const time = isFinisher ? timeText(row.race_time_millis ?? row.total_elapsed_time_millis) : null;
      const { rankings, segments: own = [] } = row;
      return [row.bib, { status: row.participant_status, time, rankings, segments: own }];
    }),
  );
});
afterAll(() => backend.stop());

// Equal times share a place and the next place is skipped: 9 and 11 both take 30:00 and are first,
// so 12 and 13 are third. Bib 15 arrives after 29:30, and its penalty of 120 seconds makes this
// 31:30. Bib 20 is the fastest with 29:00 but has a place in its group only.
test('gives equal results the same place', () => {
  const lines = [...resultsByBib].map(([bib, { status, time, rankings }]) =>
    [bib, status, time, rankings.global_rank, rankings.group_rank].map((value) => value ?? '-').join(' '),
  );
  expect(lines).toEqual([
    '20 FINISH 29:00 - 1',
    '9 FINISH 30:00 1 -',
    '11 FINISH 30:00 1 -',
    '12 FINISH 31:00 3 -',
    '13 FINISH 31:00 3 -',
    '15 FINISH 31:30 5 -',
    '14 FINISH 32:20 6 -',
    '1 FINISH 34:00 7 -',
    '19 FINISH 35:00 8 1',
    '2 FINISH 36:00 9 3',
    '3 FINISH 38:00 10 1',
    '18 IN_RACE - - -',
    '6 IN_RACE - - 4',
    '5 IN_RACE - - 2',
    '16 DSQ - - -',
    '17 DNF - - -',
    '4 DNF - - -',
    '31 FINISH 6:00 1 -',
    '32 FINISH 6:00 1 -',
    '35 IN_RACE - - -',
    '33 FINISH 5:00 3 -',
    '34 DSQ - - -',
  ]);
});

// Bib 18 drops out here, while 5 and 6 stay because the halfway time gives them a group place. The
// group time of 5 is 17:15, from 10:00:30 to 10:17:45. Bib 4 was faster with 16:00 but gave up, so
// it has no group place. These five stand at the end of the public list, where `Place` shows the
// status of those who are out.
test('the public results leave out participants who are still running, unless they have a place in their group', async () => {
  const { items } = await read<{ items: ResultRow[] }>('GetResultsByRacePage', { race_token: 'R' });
  const others = items.filter((row) => row.participant_status !== 'FINISH');
  expect(others.map(({ bib }) => bib)).toEqual(['5', '6', '17', '4', '16']);
  const rows = await publicTable('results', 'R', 'Results');
  const lines = rows.slice(-5).map((row) => [row.Place, row.Bib, row['Group place'], row['Group time']]);
  expect(lines.map((line) => line.join('|'))).toEqual([
    '|5|Half 2|17:15',
    '|6|Half 4|18:00',
    'DNF|17||',
    'DNF|4||',
    'DSQ|16||',
  ]);
});

/** What a view shows about a participant. Missing fields are not compared. */
interface ShownResult {
  bib: string | null | undefined;
  time?: string | null;
  place?: number | null;
  gender_place?: number | null;
  age_group_place?: number | null;
}

/**
 * Saves the screen, then asks for its view. The screens share the token `scr`, so wait for one
 * call before starting the next: overlapping calls could get each other's screen.
 */
async function viewOf<View>(screen: EventScreen): Promise<View> {
  await day.call('NewEventScreen', { screen: { screen_token: 'scr', ...screen } });
  return (await read<{ view: View }>('GetScreenView', { screen_token: 'scr' })).view;
}

/**
 * The entries arrive packed by race. The condition accepts each of them, so this unpacks the whole
 * field.
 */
async function kioskEntries(): Promise<RaceCheckEntry[]> {
  const { packed_entries = [] } = await viewOf<RaceCheckView>({ screen_type: 'race-check' });
  return packed_entries.flatMap((race) => findPacked<RaceCheckEntry, 'bib'>(race, 'bib', () => true));
}

/**
 * The lists are JSON text within a JSON answer, hence the two rounds of parsing. A row is an array
 * of cells; pairing them with the column titles lets the tests name a cell, such as `row.Place`.
 * Only one race is requested, so the first list is taken.
 */
async function publicTable(kind: PublicationKind, race_token: string, title: string) {
  const options = { kind, race_tokens: [race_token] };
  const answer = await backend.backend.readModels.query(day.store, 'publicLists', options);
  const [list] = JSON.parse((JSON.parse(answer) as { lists: string }).lists) as PublicList[];
  const table = list!.tables.find((each) => each.title === title)!;
  return table.rows.map(
    (cells) =>
      Object.fromEntries(table.columns.map((column, index) => [column, cells[index]])) as Record<
        string,
        string
      >,
  );
}

const shownResult = ({ bib, time, place }: ScreenRanking): ShownResult => ({ bib, time, place });
/**
 * Texts that aren't a number, such as `DNF` or an empty cell, become null, which stands for no
 * place.
 */
const numberOf = (text: string | undefined) => Number(text) || null;

/**
 * The keys name the tests and are read while these are being defined. The functions run later,
 * inside the tests, because `day` is only set in `beforeAll`.
 */
const VIEWS: Record<string, () => Promise<ShownResult[]>> = {
  'last arrivals': async () => {
    const { races } = await viewOf<LastArrivalsView>({ screen_type: 'last-arrivals' });
    // The arrivals also include finishers whose group is ranked halfway.
    expect(races![0]!.arrivals!.slice(0, 4).map(({ bib }) => bib)).toEqual(['19', '3', '2', '1']);
    // The winner of each race joins its arrivals, so its time and place are compared too.
    return races!.flatMap(({ arrivals, winner }) => [...arrivals!, winner!]).map(shownResult);
  },
  showcase: async () => {
    const { arrivals } = await viewOf<ShowcaseView>({ screen_type: 'event-showcase' });
    return arrivals!.map(shownResult);
  },
  'the finish on a checkpoint screen': async () => {
    const checkpoint_tokens = [{ race_token: 'R', checkpoint_token: 'F' }];
    // 50 rows have room for all 17 participants of race R.
    const { selections } = await viewOf<CheckpointInfoView>({
      ...{ screen_type: 'checkpoint-info', checkpoint_tokens, visible_rows: 50 },
    });
    // Where a row shows the status in place of a time, as for someone disqualified, the time
    // becomes null to match `resultsByBib`.
    return selections![0]!.rows!.map(({ bib, time, status }) => ({
      bib,
      time: time === status ? null : time,
    }));
  },
  kiosk: async () => {
    return (await kioskEntries()).map(({ bib, race_time_millis, rankings, segments }) => {
      // The segment that decides the race order has to repeat the place and time of the race
      // itself. If it has no value of its own, the checks below compare the race's value with
      // itself and pass.
      const official = segments?.find((segment) => segment.race_order_segment);
      const place = rankings?.global_rank ?? null;
      // Someone without a race time, such as bib 5 who is still running, must not show a place on
      // a segment.
      if (!race_time_millis) expect(segments?.find((segment) => segment.segment_rank)).toBeUndefined();
      expect(official?.segment_rank ?? place).toBe(place);
      expect(official?.segment_time_millis ?? race_time_millis).toBe(race_time_millis);
      return { bib, time: timeText(race_time_millis), place, gender_place: rankings?.gender_rank ?? null };
    });
  },
  'live progress': async () => {
    const { items } = (await day.control('GetClassicalRaceProgress')) as { items: ProgressRow[] };
    return items
      .filter((row) => row.participant_status === 'FINISH')
      .map((row) => ({ bib: row.bib, time: timeText(row.official_time_millis), place: row.position }));
  },
  'public results': async () => {
    const tables = await Promise.all(['R', 'T'].map((race) => publicTable('results', race, 'Results')));
    return tables.flat().map((row) => ({
      bib: row.Bib,
      time: row.Time || null,
      place: numberOf(row.Place),
      gender_place: numberOf(row['Gender place']),
      age_group_place: numberOf(row['Age group place']),
    }));
  },
  'public progress': async () => {
    const rows = await publicTable('progress', 'R', 'Progress');
    // Participants still in the race are left out, because `resultsByBib` holds no time for them
    // to compare. A bib that the results don't know stays in and fails the test later.
    return rows
      .filter((row) => resultsByBib.get(row.Bib!)?.status !== 'IN_RACE')
      .map((row) => ({ bib: row.Bib, time: row.Time || null, place: numberOf(row.Position) }));
  },
  'participant details': () =>
    Promise.all(
      [...resultsByBib].map(async ([bib]) => {
        const race_token = day.store.participants.get(bib)!.race_token;
        const { rankings } = await read<{ rankings: { rows: { scope: string; place: number }[] } }>(
          'GetParticipantRaceDetailState',
          { race_token, participant_token: bib },
        );
        // No row for a scope means no place in it, as for bib 20, which isn't ranked overall.
        const placeIn = (scope: string) => rankings.rows.find((row) => row.scope === scope)?.place ?? null;
        return { bib, place: placeIn('OVERALL'), gender_place: placeIn('GENDER') };
      }),
    ),
  'team cup': async () => {
    // One member is enough for a team and both races count, so the scorers come from R and T
    // alike. Each scorer's rank in the cup has to equal the overall place in the race.
    const team_cup = {
      ...createDefaultTeamCup(),
      name: 'Clubs',
      teamRules: { type: 'MIXED', mixedConfiguration: 'NONE' },
      rosterRules: { minimumMembers: 1, maximumMembers: 0 },
      classificationRules: { mode: 'ALL' },
      raceRules: [{ raceToken: 'R' }, { raceToken: 'T' }],
    };
    const { id: team_cup_id } = (await day.call('SaveTeamCup', { team_cup })) as { id: string };
    const { results } = await read<TeamCupState>('GetTeamCupState', { team_cup_id });
    return results.rows
      .flatMap(({ perRace }) => perRace.flatMap(({ contributors }) => contributors))
      .map((scorer) => ({
        bib: scorer.bib,
        time: timeText(scorer.team_cup_time_millis),
        place: scorer.team_cup_rank,
      }));
  },
};

test.each(Object.keys(VIEWS))('shows the same times and places as the results: %s', async (name) => {
  const shownResults = await VIEWS[name]!();
  // A view that comes back empty would otherwise pass, as the loop would have nothing to compare.
  expect(shownResults.length).toBeGreaterThan(8);
  for (const { bib, ...shown } of shownResults) {
    // Throws for a bib that the results don't have, so a view can't show an extra participant
    // unnoticed.
    const { time, rankings } = resultsByBib.get(bib!)!;
    const { global_rank: place, gender_rank: gender_place, age_group_rank: age_group_place } = rankings;
    expect({ bib, time, place, gender_place, age_group_place }).toMatchObject({ bib, ...shown });
  }
});

test('the results and the segment view show the same places on a segment', async () => {
  for (const segment_token of ['half', 'gun']) {
    const { items } = await read<{ items: { bib: string; rank: number | null }[] }>(
      'GetPassingsByRaceSegmentPage',
      { segment_token },
    );
    // Finds a segment by comparing its name with the token, so both have to be the same, as they
    // are for `half`.
    const rankOf = (bib: string) =>
      resultsByBib.get(bib)!.segments.find(({ name }) => name === segment_token)!.segment_rank;
    expect(items.map(({ bib, rank }) => [bib, rank])).toEqual(items.map(({ bib }) => [bib, rankOf(bib)]));
    // Missing places on both sides would also count as equal above, so someone has to be first.
    expect(items.find(({ rank }) => rank === 1)).toBeDefined();
  }
});

// Of equal leaders, the one with the lower bib is shown: 9 rather than 11 in R, and 31 rather than
// 32 in T. Bib 20 is faster than 9 but isn't ranked by gender. No woman takes part in T, so that
// leader is null.
test('the dashboard shows the same leaders as the results', async () => {
  const leaderOf = async (race_token: string) => {
    const state = await read<
      Record<'maleLeader' | 'femaleLeader', { bib: string; raceTimeMillis: number } | null>
    >('GetRaceDashboardCompactState', { race_token });
    return [state.maleLeader, state.femaleLeader].map(
      (leader) => leader && [leader.bib, timeText(leader.raceTimeMillis)],
    );
  };
  expect(await leaderOf('R')).toEqual([
    ['9', '30:00'],
    ['1', '34:00'],
  ]);
  expect(await leaderOf('T')).toEqual([['31', '6:00'], null]);
});

// Four men finish, enough for a podium of three, but the two in Relay are ranked neither overall
// nor by gender. That leaves two ranked participants for each podium, so none of the three is
// full.
test('a podium with too few ranked participants is not counted as full', async () => {
  const relay = { gender: 'M', group_id: 'Relay' };
  const field = [{ gender: 'M' }, { gender: 'M' }, relay, relay].map((each, index) => ({
    ...{ bib: String(index + 1) },
    ...each,
  }));
  const relays = await createRaceDay(backend, { ...CLASSICAL, podium_top_n: 3 }, field);
  const ranking_exclusions = ['OVERALL', 'GENDER'];
  relays.store.save({ put: { groups: [{ label: 'Relay', ranking_exclusions }] } });
  await relays.read(...field.map(({ bib }) => `E${bib} F 10:3${bib}:00`));
  const state = JSON.parse((await relays.control('GetResultsPanelState')) as string) as {
    podiums: CompactPodiums;
  };
  expect(state.podiums.summary).toEqual({ podiumsCount: 3, filledPodiumsCount: 0 });
});

// The walkers are ranked only by club and group. The answer has to contain the group podium both
// when the request names `OVERALL`, which isn't available here, and when it names `CLUB`, which
// is. Without overall or gender places there are no winners to exclude from other podiums.
test('always sends the first available podiums of a race, even if the request names another ranking', async () => {
  const walkers = ['1', '2'].map((bib) => ({ bib, gender: 'M', group_id: 'Walk', club: 'Owls' }));
  const walk = await createRaceDay(backend, CLASSICAL, walkers);
  const ranking_exclusions = ['OVERALL', 'GENDER', 'AGE_GROUP'];
  walk.store.save({ put: { groups: [{ label: 'Walk', ranking_exclusions, is_rankable: true }] } });
  await walk.read('E1 F 10:40:00', 'E2 F 10:41:00');
  for (const podium_scope of ['OVERALL', 'CLUB']) {
    const state = await walk.control('GetResultsPanelState', { podium_scope });
    const { podiums } = JSON.parse(state as string) as { podiums: CompactPodiums };
    expect(podiums.availableScopes).toEqual(['CLUB', 'GROUP']);
    expect(podiums.hasWinnersToExclude).toBe(false);
    expect(podiums.scopes?.GROUP?.groups).toMatchObject([{ key: 'Walk', count: 2 }]);
  }
});

/** For each scope, the type of its podiums on a screen, and the expected lines: podium, place and bib. */
const PODIUMS: [RankingScope, string, string[]][] = [
  ['GENDER', 'gender', ['F 1 1', 'F 2 2', 'F 3 3', 'M 1 9', 'M 1 11', 'M 3 12', 'M 3 13']],
  ['AGE_GROUP', 'age-groups', ['M30 1 15', 'M40 1 14', 'M50 1 19']],
  ['GROUP', 'groups', ['Half 1 3', 'Half 2 5', 'Half 3 2', 'Pacers 1 20', 'W2 1 19']],
];

// Ties make the men's podium four rows long despite the limit of 3: places 1, 1, 3 and 3. These
// men are left out of the age groups, so M30 begins with 15 and M40 with 14. W40 has no line at
// all, because 1, 2 and 3 already stand on the women's podium. Group podiums do keep such winners:
// 2 and 3 appear in Half as well, next to 5, who is still running.
test.each(PODIUMS)(
  'the %s podiums are the same in the results, on screens and in public lists',
  async (scope, podium_type, expected) => {
    const options = { race_token: 'R', kind: 'CLASSICAL', podium_scope: scope };
    const { podiums } = await read<{ podiums: CompactPodiums }>('GetResultsPanelState', options);
    const inResults = podiums.scopes![scope]!.groups!.flatMap((group) =>
      preparePodiumRows({
        rows: selectPodiumRows({ group, scope, limit: 3, excludeWinners: true }),
        rankField: rankPathOfScope(scope),
        groupField: fieldOfScope(scope),
        limit: 3,
        isTimeTrial: false,
      }).map((row) => `${group.key} ${row.rank} ${row.bib}`),
    );
    // `toSorted` leaves `expected` as it is, since the comparisons below use it again. Both sides
    // are sorted as text, which puts `M 1 11` before `M 1 9`.
    expect(inResults.sort()).toEqual(expected.toSorted());
    // The podiums of the overall ranking, both genders, both teams and the group "Half" are full. Those of the age
    // groups are not, because they exclude the winners.
    expect(podiums.summary?.filledPodiumsCount).toBe(6);
    expect(podiums.hasWinnersToExclude).toBe(true);

    for (const top_limit of [3, 10]) {
      const podium_types = [{ race_token: 'R', podium_type }];
      // A screen may have room for more places than the expected lines name, above all with a
      // limit of 10. Other lines are therefore ignored, and the check is that no expected line is
      // missing or shown twice. The last part of a podium's id is its key, such as `M40`.
      const { selections } = await viewOf<PodiumsView>({ screen_type: 'podiums', podium_types, top_limit });
      const onScreen = selections![0]!.groups!.flatMap(({ id, rankings }) =>
        rankings!.map(({ place, bib }) => `${id!.split(':').at(-1)} ${place} ${bib}`),
      );
      expect(onScreen.filter((line) => expected.includes(line)).sort()).toEqual(expected.toSorted());
    }
    // Group podiums are compared in the results and on screens, but not in the public list.
    if (scope === 'GROUP') return;
    const inPublic = (await publicTable('results', 'R', 'Podiums'))
      .filter(({ Podium }) => expected.some((line) => line.startsWith(`${Podium} `)))
      .map(({ Podium, Place, Bib }) => `${Podium} ${Place} ${Bib}`);
    expect(inPublic.sort()).toEqual(expected.toSorted());
  },
);

// With `auto_create_missing_start` off, bib 9 is left without a start once its reading is
// invalidated. It remains a finisher but loses its time and place, here and in the test that
// follows.
test('a finisher without a start reading has no time', async () => {
  expect(await day.control('SaveRace', { race: { auto_create_missing_start: false } })).toBe('SUCCESS');
  const start = [...day.store.passings.values()].find(
    ({ participant_token, checkpoint_token }) => participant_token === '9' && checkpoint_token === 'S',
  );
  const new_status = 'INVALIDATED_BY_USER';
  await day.call('ChangePassingsStatus', { passing_tokens: [start!.passing_token], new_status });

  // The earlier results serve only to pick the finishers, whose status doesn't change here. Their
  // places do, so the two public lists are compared with each other and not with `resultsByBib`.
  const finishers = [...resultsByBib].filter(([, { status }]) => status === 'FINISH').map(([bib]) => bib);
  const placesIn = async (kind: PublicationKind, title: string, place: string) => {
    const rows = (await publicTable(kind, 'R', title)).filter(({ Bib }) => finishers.includes(Bib!));
    return rows.map((row) => [row.Bib, row[place], row.Time].join(' ')).sort();
  };
  const inResults = await placesIn('results', 'Results', 'Place');
  // Bib 9 followed by an empty place and an empty time.
  expect(inResults).toContain('9  ');
  expect(await placesIn('progress', 'Progress', 'Position')).toEqual(inResults);
  const checkpoint_tokens = [{ race_token: 'R', checkpoint_token: 'F' }];
  const finish = await viewOf<CheckpointInfoView>({ screen_type: 'checkpoint-info', checkpoint_tokens });
  expect(finish.selections![0]!.rows!.find(({ bib }) => bib === '9')!.time).toBe('--:--');
});

// Only the status of bib 31 is saved, and its three laps aren't removed, so the views have to go
// by the status. Bib 32, so far tied with it, becomes the sole winner and has no gap to show.
test('a participant reset to "not started" has no result in any view', async () => {
  const winner = day.store.participants.get('31')!;
  const status = 'NOT_STARTED' as const;
  day.store.save({ put: { participants: [{ ...winner, status, participant_status: status }] } });
  const { races } = await viewOf<LastArrivalsView>({ screen_type: 'last-arrivals' });
  expect(races!.find(({ race_token }) => race_token === 'T')!.winner).toMatchObject({ bib: '32', gap: '—' });
  expect((await publicTable('progress', 'T', 'Progress'))[0]).toMatchObject({ Position: '1', Bib: '32' });
  const checkpoint_tokens = [{ race_token: 'T', checkpoint_token: 'G' }];
  const gate = await viewOf<CheckpointInfoView>({ screen_type: 'checkpoint-info', checkpoint_tokens });
  const atGate = gate.selections![0]!.rows!.map(({ bib }) => bib);
  expect([atGate.includes('32'), atGate.includes('31')]).toEqual([true, false]);
  const entries = await kioskEntries();
  // The kiosk still has to list the participant, only without a time, which may be either missing
  // or null.
  expect(entries.find(({ bib }) => bib === '31')!.race_time_millis ?? null).toBeNull();
});
