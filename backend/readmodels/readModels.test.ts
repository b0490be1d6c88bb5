import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { buildCheckpointProgressRows } from '../../renderer/domain/results/checkpointProgressRows';
import { buildClassicalRaceProgress } from '../../renderer/domain/results/classicalProgress';
import { buildRaceResults, type ClassicalResultRow } from '../../renderer/domain/results/classicalResults';
import { createRankingEngine } from '../../renderer/domain/results/rankingEngine';
import { buildTTRaceResults } from '../../renderer/domain/results/timeTrialResults';
import { summarizePassings } from '../../renderer/domain/rules/passingClassification';
import { createExampleEvent } from '../exampleEvent';
import { saveReaderMemory } from '../storage/readerMemories';
import { startTestBackend, TEST_ACCOUNT, type TestBackend } from '../testing/testBackend';

let backend: TestBackend;
let event_token: string;
let run: string;
let laps: string;

beforeAll(async () => {
  backend = await startTestBackend();
  const { company_api_token } = TEST_ACCOUNT;
  await createExampleEvent(backend.backend, company_api_token);
  const [event] = await backend.call('GetCompanyEvents', { company_api_token });
  event_token = event!.event_token!;
  const races = await backend.call('GetRacesList', { event_token });
  [run, laps] = races.map((race) => race.race_token!) as [string, string];
});
afterAll(() => backend.stop());

const call = (name: string, variables = {}) => backend.call(name, { event_token, ...variables });
const read = async (name: string, variables = {}) => JSON.parse((await call(name, variables)) as string);
const asJson = <Value>(value: Value): Value => JSON.parse(JSON.stringify(value));
const store = () => backend.backend.database.openEvent(event_token)!;

const passingsOf = (bib: string) => [
  ...store().passingsOf(store().participantByBib(bib)!.participant_token).values(),
];
const tokenOf = (bib: string) => store().participantByBib(bib)!.participant_token;

function expectedOf(race_token: string) {
  const { event, races, segments, checkpoints, groups, participants, passings } = store();
  const race = races.get(race_token)!;
  const inputs = {
    event: {
      ...event,
      races: [race],
      segments: [...segments.values()],
      checkpoints: [...checkpoints.values()],
      groups: [...groups.values()],
    },
    race_token,
    participants: [...participants.values()].filter((each) => each.race_token === race_token),
    passings: [...passings.values()].filter((each) => each.race_token === race_token),
  };
  const started = inputs.participants.filter(({ status }) => status !== 'NOT_STARTED');
  return {
    participants: inputs.participants,
    results: race_token === laps ? buildTTRaceResults(inputs).time_visualization! : buildRaceResults(inputs),
    progress: buildClassicalRaceProgress({ ...inputs, participants: started }),
    checkpoints: buildCheckpointProgressRows({ ...inputs, race, eventCheckpoints: inputs.event.checkpoints }),
  };
}

async function expectAnswersToAgree() {
  const states = (await read('GetEventDashboardCompactState')).states;
  for (const race_token of [run, laps]) {
    const { participants, results, progress, checkpoints } = expectedOf(race_token);

    const page = await read('GetResultsByRacePage', { race_token, include_non_finishers: true });
    expect(page.total_count).toBe(results.length);
    expect(page.items).toMatchObject(asJson(results));
    const column_filter = { items: [{ field: 'gender', operator: 'equals', values: ['f'] }] };
    const women = { race_token, include_non_finishers: true, column_filter };
    expect((await read('GetResultsByRacePage', women)).total_count).toBe(
      results.filter(({ gender }) => gender === 'F').length,
    );

    const ranking = createRankingEngine<(typeof results)[number]>(results, race_token === laps);
    for (const { participant_token } of participants) {
      const detail = await read('GetParticipantRaceDetailState', { race_token, participant_token });
      const ranked = ranking.buildParticipantRankingRows(participant_token);
      if (ranked) expect(detail.result).toMatchObject(asJson(ranked.participant));
      else expect(detail.result).toBeNull();
      expect(detail.rankings.rows).toEqual(asJson([...(ranked?.rankings.values() ?? [])]));
    }

    const state = await read('GetRaceDashboardCompactState', { race_token });
    expect(states).toContainEqual(state);
    expect(state.checkpoint_progress_rows).toEqual(
      asJson(checkpoints.map((row) => ({ ...row, entries: undefined }))),
    );
    for (const status of ['NOT_STARTED', 'IN_RACE', 'FINISH', 'DNF']) {
      expect(state.status_counts[status]).toBe(participants.filter((each) => each.status === status).length);
    }

    for (const row of checkpoints) {
      const split = { checkpoint_token: row.checkpointToken, race_token, row_id: row.id };
      const lookup = await read('GetEventDashboardCheckpointLookupPage', split);
      const bibsOf = (entries: typeof row.entries, status: string) =>
        entries!
          .filter((entry) => entry.status === status)
          .map(({ bib }) => bib)
          .sort();
      for (const status of ['NOT_CROSSED', 'CROSSED', 'PARTIAL', 'COMPLETE']) {
        expect(bibsOf(lookup.entries, status)).toEqual(bibsOf(row.entries, status));
      }
    }

    if (race_token === laps) continue;
    const { items, leaders } = await backend.call('GetClassicalRaceProgress', { event_token, race_token });
    expect(items).toMatchObject(
      progress.map(
        ({ participant_token, position, gap_millis, official_time_millis, checkpoints: splits }) => ({
          participant_token,
          position,
          gap_millis,
          official_time_millis,
          checkpoints: splits.map(({ checkpoint_rank }) => ({ checkpoint_rank })),
        }),
      ),
    );
    const leader = progress.find(
      ({ gender, participant_status }) => gender === 'F' && participant_status !== 'DNF',
    );
    expect(leaders!.female?.participantToken).toBe(leader?.participant_token);
  }
  const { event_summary } = await read('GetEventDashboardData');
  expect(event_summary).toEqual(summarizePassings([...store().passings.values()]));
}

test.each([
  'GetParticipantsPage',
  'GetClassicalRaceProgress',
  'GetCheckpointPassingsPage',
  'GetResultsByRacePage',
  'GetTimeVisualizationByRacePage',
  'GetPassingsByRaceSegmentPage',
  'GetEventDashboardCheckpointLookupPage',
])('a search in %s lists the exact bib first, then bibs that start with the search text', async (name) => {
  const answer = await call(name, {
    race_token: run,
    segment_token: [...store().segments.keys()][0],
    checkpoint_token: store().races.get(run)!.checkpoints![0]!.checkpoint_token,
    order: 'LAST_ARRIVALS',
    search: '4',
  });
  const page = (typeof answer === 'string' ? JSON.parse(answer) : answer) as Record<
    string,
    { bib: string }[]
  >;
  const found = (page.items ?? page.entries)!.map(({ bib }) =>
    bib === '4' ? 0 : bib.startsWith('4') ? 1 : 2,
  );
  expect(found).toEqual(found.toSorted());
  expect(new Set(found).size).toBe(3);
});

test('podiums of every size match the ranking', async () => {
  const ranking = createRankingEngine(expectedOf(run).results as ClassicalResultRow[]);
  const { podiums } = await read('GetResultsPanelState', { race_token: run, kind: 'CLASSICAL' });
  const tokensOf = (rows: { participant_token?: string | null }[]) =>
    rows.map((row) => row.participant_token);
  for (const scope of ['GENDER', 'AGE_GROUP']) {
    for (const { key, rowsByLimit, rowsByLimitExcludeWinners } of podiums.scopes[scope].groups) {
      for (const topN of [1, 3, 10]) {
        const podium = { scope, groupKey: key, topN };
        const withWinners = ranking.buildPodiumRows({ ...podium, applyExclusionRules: false });
        expect(tokensOf(rowsByLimit[topN])).toEqual(tokensOf(withWinners));
        if (scope === 'GENDER') continue;
        expect(tokensOf(rowsByLimitExcludeWinners[topN])).toEqual(tokensOf(ranking.buildPodiumRows(podium)));
      }
    }
  }
});

test('a request for the gender podiums also returns the overall podium', async () => {
  const all = (await read('GetResultsPanelState', { race_token: run })).podiums;
  const { podiums } = await read('GetResultsPanelState', { race_token: run, podium_scope: 'GENDER' });
  expect(podiums).toEqual({ ...all, scopes: { OVERALL: all.scopes.OVERALL, GENDER: all.scopes.GENDER } });
  const scopes = Object.values<{ groups: unknown[] }>(all.scopes);
  expect(scopes.flatMap(({ groups }) => groups)).toHaveLength(podiums.summary.podiumsCount);
});

test("every page of a laps race's results lists all lap numbers of the race", async () => {
  const page = { race_token: laps, include_non_finishers: true };
  const { items, lap_numbers } = await read('GetResultsByRacePage', page);
  const lapsOf = (row: { laps: unknown[] }) => row.laps.length;
  const [most, fewest] = [Math.max(...items.map(lapsOf)), Math.min(...items.map(lapsOf))];
  expect(most).toBeGreaterThan(fewest);
  expect(lap_numbers).toHaveLength(most);
  const offset = items.findIndex((row: { laps: unknown[] }) => lapsOf(row) === fewest);
  expect((await read('GetResultsByRacePage', { ...page, offset, limit: 1 })).lap_numbers).toEqual(
    lap_numbers,
  );
});

test('the swap preview shows the same places as the results after the swap', async () => {
  const [first, second] = [tokenOf('7'), tokenOf('12')];
  const preview = await read('GetParticipantSwapRankingPreview', {
    source_participant_token: first,
    target_participant_token: second,
  });
  const swap_info = { participant1_bib: '7', participant2_bib: '12', mode: 'TIME' };
  await call('SwapParticipantsBibs', { swap_info });
  for (const { participant, rows } of preview.participants) {
    const { rankings } = await read('GetParticipantRaceDetailState', { race_token: run, ...participant });
    expect(rows.map((row: { projectedRank: number }) => row.projectedRank)).toEqual(
      rankings.rows.map((row: { place: number }) => row.place),
    );
  }
  expect(preview.participants).toHaveLength(2);
});

test('results include a setting that was saved just before the request', async () => {
  const { gender_mapping } = store().event;
  const genders = async () => {
    const { items } = await read('GetResultsByRacePage', { race_token: run });
    return new Set((items as { gender: string }[]).map(({ gender }) => gender));
  };
  expect(await genders()).toContain('M');
  store().save({ put: { groups: [] }, mayWait: true });
  store().save({ event: { gender_mapping: { ...gender_mapping, value_for_male: 'Man,M' } } });
  expect(await genders()).toContain('Man');
  store().save({ event: { gender_mapping } });
});

test('dashboards are notified of new readings, even if the participant is unknown', async () => {
  const ofEvent = await backend.subscribe('RaceDashboardStateUpdated', { event_token });
  const ofRace = await backend.subscribe('RaceDashboardStateUpdated', { event_token, race_token: run });
  const before = await read('GetRaceDashboardCompactState', { race_token: run });
  const { items } = await backend.call('GetClassicalRaceProgress', { event_token, race_token: run });
  const running = items!.find((row) => row.participant_status === 'IN_RACE')!;
  const finish = before.checkpoint_progress_rows.at(-1);
  const timestamp = finish.lastCrossingTimestamp.replace(/\.\d+$/, '.999');
  const add = (bib: string) =>
    call('AddManualPassingV2', { checkpoint_token: finish.checkpointToken, passing: { bib, timestamp } });

  // Ignore late updates caused by earlier tests.
  const isNews = (text: string) => JSON.parse(text).read_model_version > before.read_model_version;
  await add(running.bib!);
  const after = JSON.parse(await ofRace.next(isNews));
  expect(after.status_counts.FINISH).toBe(before.status_counts.FINISH + 1);
  expect(after.checkpoint_progress_rows.at(-1).crossedCount).toBe(finish.crossedCount + 1);

  await add('nobody');
  const orphan = (row: { status: string }) => row.status === 'ORPHAN';
  const news = await ofEvent.next((text) => JSON.parse(text).event_summary_snapshot.rows.some(orphan));
  expect(JSON.parse(news)).not.toHaveProperty('race_token');
  expect(ofRace.received.filter(isNews)).toEqual([]);
});

test('dashboards are not notified when only the state of a reader changes', async () => {
  const news = await backend.subscribe('RaceDashboardStateUpdated', { event_token });
  const shown = async () => (await read('GetEventDashboardCompactState')).event_summary_snapshot.revision;
  await expect.poll(shown).toBe(store().revision);
  news.received.length = 0;
  saveReaderMemory(store(), 'reader', { is_called: true });
  await expect.poll(shown).toBe(store().revision);
  expect(news.received).toEqual([]);
  news.close();
});

describe('after a simulated race', () => {
  beforeAll(async () => {
    for (const race_token of [run, laps]) await call('ResetRace', { race_token });
    const input = { event_token, race_tokens: [run, laps], participant_limit: 12, speed_multiplier: 20_000 };
    await backend.call('SimulateRace', { input });
  });

  test.each<[string, () => unknown]>([
    ['without changes', () => undefined],
    [
      'after a finish passing is invalidated',
      () =>
        call('ChangePassingsStatus', {
          passing_tokens: [passingsOf('3').at(-1)!.passing_token],
          new_status: 'INVALIDATED_BY_USER',
        }),
    ],
    [
      'after a participant retires',
      () =>
        call('ChangeParticipantsStatus', {
          participants_tokens: [tokenOf('2')],
          new_status: { status: 'DNF' },
        }),
    ],
    [
      'after a penalty',
      () =>
        call('SaveParticipantInfo', {
          participant: { participant_token: tokenOf('1'), penalty_or_reward_time_seconds: 300 },
        }),
    ],
    [
      'after two participants swap their readings',
      () =>
        call('SwapParticipantsBibs', {
          swap_info: { participant1_bib: '4', participant2_bib: '9', mode: 'TIME' },
        }),
    ],
    [
      'after a lap is deleted',
      () =>
        call('DeletePassings', {
          participant_token: '-',
          passing_tokens: [passingsOf('203')[2]!.passing_token],
        }),
    ],
    [
      'after a participant moves to another race',
      () => call('ChangeParticipantsRace', { race_token: laps, participants_tokens: [tokenOf('5')] }),
    ],
    [
      'after the gun time is corrected',
      () => {
        const start_timestamp = store()
          .races.get(run)!
          .start_timestamp!.replace(/:\d\d\.\d+$/, ':00.000');
        return call('SaveRace', { race_token: run, race: { start_timestamp } });
      },
    ],
    [
      'after a participant is deleted',
      () => call('DeleteParticipantsFromList', { participants_tokens: [tokenOf('6')] }),
    ],
    ['after a reset', () => call('ResetRace', { race_token: run })],
  ])('results match the stored passings %s', async (_when, correct) => {
    await correct();
    await expectAnswersToAgree();
  });
});

test('dashboards are still updated after the clock is set back', async () => {
  const states = await backend.subscribe('RaceDashboardStateUpdated', { event_token, race_token: run });
  const penalize = (seconds: number) => {
    const participant = { participant_token: tokenOf('1'), penalty_or_reward_time_seconds: seconds };
    return call('SaveParticipantInfo', { participant });
  };
  await penalize(10);
  await states.next();
  const anHourAgo = Date.now() - 3_600_000;
  const clock = vi.spyOn(Date, 'now').mockReturnValue(anHourAgo);
  await penalize(0);
  await states.next();
  clock.mockRestore();
  states.close();
});
