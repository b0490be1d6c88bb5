import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startTestCloud, type TestCloud } from '../../../cloud/testing/testCloud';
import { createDefaultTeamCup } from '../../../renderer/domain/rules/teamCup';
import { CLASSICAL, createRaceDay, LAPS, type RaceDayArguments } from '../../testing/raceDay';
import { startTestBackend, type TestBackend } from '../../testing/testBackend';

let cloud: TestCloud;
let backend: TestBackend;

beforeEach(async () => {
  cloud = await startTestCloud();
  backend = await startTestBackend({ cloud });
});
afterEach(async () => {
  vi.restoreAllMocks();
  await backend.stop();
  await cloud.stop();
});

const RUNNERS: RaceDayArguments[1] = [
  {
    bib: '1',
    name: 'Ada <b>',
    gender: 'F',
    age_group: 'W40',
    email: 'ada@example.org',
    dob: '1980-02-03',
  },
  { bib: '2', name: 'Bea', gender: 'F', age_group: 'W40', telephone: '555-0100' },
  { bib: '3', name: 'Cid', gender: 'M' },
];
const AUTOMATIC = { enabled: true, participants: true, results: true, progress: false };

async function publishedDay(...race: RaceDayArguments) {
  const day = await createRaceDay(backend, ...race);
  const { event_token } = day;
  const { payload } = JSON.parse(await backend.call('PublishEvent', { event_token })) as { payload: string };
  const save = (event_info: object) => day.call('SaveEventConfiguration', { event_info });
  await save({ status: 'PUBLISHED' });
  const page = async (list: string, of = 'R') =>
    (await fetch(`${cloud.settings.publicEventsUrl}/event/${payload}?of=${of}&list=${list}`)).text();
  return {
    ...day,
    save,
    resetEvent: () => cloud.ask(`mutation { resetEvent(event_token: "${event_token}") }`),
    page,
    rows: async (list: string, of?: string) =>
      [...(await page(list, of)).matchAll(/<tr><td[^>]*>(.*?)<\/td><\/tr>/g)].map(([, row]) =>
        row!.replace(/<\/td><td[^>]*>/g, '|'),
      ),
    status: () => backend.call('GetAutoPublicationStatus', { event_token }),
  };
}

const realNow = performance.now.bind(performance);
let aheadMs = 0;

function skipAhead(seconds: number): void {
  aheadMs += seconds * 1000;
  vi.spyOn(performance, 'now').mockImplementation(() => realNow() + aheadMs);
}

test('leaves private data out of the published lists', async () => {
  const day = await publishedDay(CLASSICAL, RUNNERS);
  const heard = await cloud.listen(day.event_token);
  expect(await day.control('MakeResultsPublicationWithCore')).toBe('NoResultsToPublish');
  expect(await day.control('MakeProgressPublicationWithCore')).toBe('NoProgressToPublish');
  expect(await day.call('MakeAthletesPublicationWithCore')).toBe('SUCCESS');
  expect(await day.rows('participants')).toEqual(['1|Ada &#60;b&#62;|F|W40', '2|Bea|F|W40', '3|Cid|M|']);
  expect(await day.page('participants')).not.toMatch(/ada@|1980|555-/);

  await day.read('E1 F 10:40:00', 'E2 F 10:41:00', 'E3 M 10:20:00');
  expect(await day.control('MakeProgressPublicationWithCore')).toBe('SUCCESS');
  expect((await day.rows('progress')).at(-1)).toBe('3|3|Cid|M||M|20:00');

  const ageGroupPodium = async (exclude_winners: boolean) => {
    expect(await day.control('MakeResultsPublicationWithCore', { exclude_winners, podium_top_n: 1 })).toBe(
      'SUCCESS',
    );
    const podium = /<h3>W40<\/h3>(.*?)<\/section>/.exec(await day.page('results'))?.[1];
    return podium?.split(/(?:<[^>]*>)+/).filter(Boolean);
  };
  expect(await ageGroupPodium(true)).toEqual(['1', 'Bea', '41:00']);
  expect(await ageGroupPodium(false)).toEqual(['1', 'Ada &#60;b&#62;', '40:00']);
  expect((await day.rows('results'))[1]).toBe('2|2|Bea|F|W40|2|2|41:00');
  expect((await day.status()).results).toMatchObject({
    dirty: false,
    manual_publish_count: 2,
    last_published_count: 2,
  });
  await expect
    .poll(() => heard.map(({ notification }) => notification))
    .toEqual([
      'publish_athletes_finished',
      'publish_progress_finished',
      'publish_results_finished',
      'publish_results_finished',
    ]);
});

test('publishes a team cup with the results of its races', async () => {
  const day = await publishedDay(
    CLASSICAL,
    RUNNERS.map((runner) => ({ ...runner, team: 'Owls' })),
  );
  const cup = { ...createDefaultTeamCup(), name: 'Clubs', raceRules: [{ raceToken: 'R' }] };
  const { id } = await backend.call('SaveTeamCup', { event_token: day.event_token, team_cup: cup });
  const publish = () => day.call('MakeTeamCupPublicationWithCore', { team_cup_id: id });
  const standings = () => day.rows('team_cup', id!);
  expect(await publish()).toBe('NoResultsToPublish');

  await day.read('E1 F 10:40:00', 'E2 F 10:41:00', 'E3 F 10:42:00');
  expect(await publish()).toBe('SUCCESS');
  expect(await standings()).toEqual([
    '1|Owls|6',
    'Owls|1|Ada &#60;b&#62;|Race|1|00:40:00|1',
    'Owls|2|Bea|Race|2|00:41:00|2',
    'Owls|3|Cid|Race|3|00:42:00|3',
  ]);
  await cloud.goAway();
  await expect(publish()).rejects.toThrow('CloudUnavailable');
  await cloud.comeBack();

  await day.save({ publication_auto_update: AUTOMATIC });
  skipAhead(10);
  await expect.poll(async () => (await day.status()).results?.auto_publish_count).toBe(1);
  await day.call('SaveTeamCup', { team_cup: { ...cup, id, scoringRules: { mode: 'TIME' } } });
  skipAhead(10);
  await expect.poll(async () => (await standings())[0]).toBe('1|Owls|02:03:00');

  await day.call('DeleteTeamCup', { team_cup_id: id });
  skipAhead(10);
  await expect.poll(() => day.page('')).not.toContain('Clubs');
});

test('replaces the published lists with empty lists when the operator publishes after a reset', async () => {
  const day = await publishedDay(CLASSICAL, RUNNERS);
  await day.read('E1 F 10:40:00');
  expect(await day.control('MakeProgressPublicationWithCore')).toBe('SUCCESS');
  expect(await day.control('MakeResultsPublicationWithCore')).toBe('SUCCESS');
  expect(await day.rows('results')).not.toEqual([]);

  await day.control('ResetRace');
  expect(await day.control('MakeProgressPublicationWithCore')).toBe('SUCCESS');
  expect(await day.control('MakeResultsPublicationWithCore')).toBe('SUCCESS');
  expect([...(await day.rows('progress')), ...(await day.rows('results'))]).toEqual([]);
  expect(await day.control('MakeResultsPublicationWithCore')).toBe('NoResultsToPublish');
});

test('publishes the lap times of a laps race', async () => {
  const day = await publishedDay({ ...LAPS, target_laps: 1 }, RUNNERS);
  await day.read('E3 X 10:02:00', 'E3 G 10:05:00', 'E2 X 10:03:00', 'E2 G 10:05:30');
  expect(await day.control('MakeResultsPublicationWithCore')).toBe('SUCCESS');
  expect(await day.control('MakeProgressPublicationWithCore')).toBe('SUCCESS');
  expect((await day.rows('results'))[1]).toBe('2|2|Bea|F|W40|1|1|1|5:30|30.0&#39;&#39;|5:30');
  expect((await day.rows('progress'))[0]).toBe('1|3|Cid|M||1|5:00||5:00');
});

test('reports a list as published only after the cloud has stored it', async () => {
  const draft = await createRaceDay(backend, CLASSICAL, RUNNERS);
  expect(await draft.call('MakeAthletesPublicationWithCore')).toBe('EventNotPublished');
  const day = await publishedDay(CLASSICAL, RUNNERS);
  await cloud.goAway();
  expect(await draft.call('PublishEvent')).toContain('"description":"CloudUnavailable"');
  expect(await day.call('MakeAthletesPublicationWithCore')).toBe('CloudUnavailable');
  await expect(day.call('UpdatePublication')).rejects.toThrow('CloudUnavailable');
});

test('the cloud rejects the lists of an event that belongs to another company', async () => {
  const { event_token } = await publishedDay(CLASSICAL, RUNNERS);
  const stranger = { Authorization: (await cloud.signUp('stranger@example.org')).idToken };
  const storeEvent = `mutation ($event_token: ID!) {
    storePublicEvent(event_token: $event_token, event: { name: "Mine", subjects: [] })
  }`;
  const storeLists = `mutation ($event_token: ID!, $lists: AWSJSON!) {
    storePublicLists(event_token: $event_token, kind: results, lists: $lists)
  }`;
  const storeScreens = `mutation ($event_token: ID!) {
    storeScreens(event_token: $event_token, screens: [], is_live: false)
  }`;
  const unknown = await createRaceDay(backend, CLASSICAL, RUNNERS);
  for (const storeFirst of [storeEvent, storeScreens]) {
    const { event_token } = unknown;
    await expect(cloud.ask(storeFirst, { event_token }, stranger)).rejects.toThrow('NotAuthorized');
  }
  for (const headers of [stranger, { 'x-api-key': cloud.settings.cloudApi.apiKey }]) {
    await expect(cloud.ask(storeEvent, { event_token }, headers)).rejects.toThrow('NotAuthorized');
    await expect(cloud.ask(storeLists, { event_token, lists: '[]' }, headers)).rejects.toThrow(
      'NotAuthorized',
    );
  }
  const lists = '[{"subject":"R","tables":[{"title":"x","columns":[],"rows":[[5]]}]}]';
  await expect(cloud.ask(storeLists, { event_token, lists })).rejects.toThrow('cannot be read');
});

test('publishes changes automatically, even after a cloud outage or a restart', async () => {
  const day = await publishedDay(CLASSICAL, RUNNERS);
  await day.save({ publication_auto_update: AUTOMATIC });
  skipAhead(10);
  await expect.poll(() => day.rows('participants')).toHaveLength(3);
  await expect.poll(async () => (await day.status()).results?.auto_publish_count).toBe(1);

  await cloud.goAway();
  await day.read('E3 F 10:40:00');
  expect(await day.status()).toMatchObject({
    participants: { dirty: false },
    progress: { dirty: true, countdown_ms: null },
    results: { dirty: true, affected_race_tokens: ['R'], countdown_ms: expect.any(Number) as number },
  });
  skipAhead(10);
  await expect.poll(async () => (await day.status()).results?.last_publish_error).toBe('CloudUnavailable');

  await backend.restart();
  await cloud.comeBack();
  skipAhead(10);
  await expect
    .poll(async () => (await day.status()).results)
    .toMatchObject({ dirty: false, last_publish_error: null, auto_publish_count: 2 });
  expect((await day.rows('results'))[0]).toBe('1|3|Cid|M|1|40:00');
  expect(await day.page('')).not.toContain('Progress');

  await day.call('SaveParticipantInfo', { participant: { participant_token: '3', race_token: null } });
  expect((await day.status()).results).toMatchObject({ dirty: true, affected_race_tokens: ['R'] });
  await day.control('ResetRace');
  skipAhead(10);
  await expect.poll(() => day.page('')).not.toContain('Results');

  await day.resetEvent();
  expect(await day.rows('participants')).toEqual([]);
  skipAhead(10);
  await expect.poll(() => day.rows('participants')).toHaveLength(2);
});

const MANUAL = { ...AUTOMATIC, enabled: false };
/** Longer than the interval at which lists are checked. */
const pause = () => new Promise((resolve) => setTimeout(resolve, 600));
async function nothingMoreIsDue(): Promise<void> {
  skipAhead(60);
  await pause();
}

/** Two races with a participant list. */
async function twoRaces() {
  const others = ['Dee', 'Eli'].map((name) => ({ name, bib: name, race_token: 'Q' }));
  const day = await publishedDay(CLASSICAL, [...RUNNERS, ...others]);
  day.store.save({ put: { races: [{ race_token: 'Q', name: 'Second' }] } });
  return {
    ...day,
    change: (participant_token: string, fields: object) =>
      day.call('SaveParticipantInfo', { participant: { participant_token, ...fields } }),
    delete: (...participants_tokens: string[]) =>
      day.call('DeleteParticipantsFromList', { participants_tokens }),
  };
}

test('keeps a race private if automatic publication is turned on by mistake', async () => {
  const day = await twoRaces();
  await day.control('MakeAthletesPublicationWithCore');
  await day.change('1', { name: 'Ava' });
  await nothingMoreIsDue();
  // The settings page saves all of its fields together.
  await day.save({ publication_auto_update: AUTOMATIC, location: 'Porto' });
  await pause();
  await day.save({ publication_auto_update: MANUAL });
  await nothingMoreIsDue();
  expect((await day.rows('participants'))[0]).toContain('Ava');
  expect(await day.page('')).not.toContain('Second');

  await day.save({ publication_auto_update: AUTOMATIC });
  await day.change('Dee', { name: 'Dora' });
  await day.save({ publication_auto_update: MANUAL });
  await nothingMoreIsDue();
  expect((await day.rows('participants', 'Q'))[0]).toContain('Dora');
});

test('still publishes a waiting change after the operator turns automatic publication off', async () => {
  const day = await publishedDay(CLASSICAL, RUNNERS);
  await day.read('E3 F 10:40:00');
  await day.save({ publication_auto_update: AUTOMATIC });
  skipAhead(10);
  await expect.poll(() => day.rows('results')).toEqual(['1|3|Cid|M|1|40:00']);
  await cloud.goAway();
  await day.read('E2 F 10:41:00');
  await day.save({ publication_auto_update: MANUAL });
  await expect.poll(async () => (await day.status()).results?.last_publish_error).toBe('CloudUnavailable');
  await backend.restart();
  await cloud.comeBack();
  await day.status();
  await expect.poll(() => day.rows('results')).toHaveLength(2);

  await day.read('E1 F 10:42:00');
  await nothingMoreIsDue();
  expect(await day.rows('results')).toHaveLength(2);
});

test('removes a deleted participant from every published list', async () => {
  const day = await publishedDay(
    CLASSICAL,
    RUNNERS.map((runner) => ({ ...runner, team: 'Owls' })),
  );
  const cup = {
    ...createDefaultTeamCup(),
    name: 'Clubs',
    raceRules: [{ raceToken: 'R' }],
    classificationRules: { mode: 'TOP_X', bestOfCount: 2 },
  };
  const { id } = await backend.call('SaveTeamCup', { event_token: day.event_token, team_cup: cup });
  await day.read('E1 F 10:40:00', 'E2 F 10:41:00', 'E3 F 10:42:00');
  await day.control('MakeProgressPublicationWithCore');
  await day.call('MakeTeamCupPublicationWithCore', { team_cup_id: id });
  const standings = () => day.page('team_cup', id!);
  const publicText = async () => (await day.page('progress')) + (await standings());
  expect(await publicText()).toContain('Bea');

  await day.call('DeleteParticipantsFromList', { participants_tokens: ['2'] });
  await expect.poll(publicText).not.toContain('Bea');
  expect(await standings()).toContain('Cid');
  // Deleting a participant must not publish lists that were never published.
  expect(await day.page('')).not.toContain('Results');

  // The public standings still contain the race that is taken out of the cup.
  await day.call('SaveTeamCup', { team_cup: { ...cup, id, raceRules: [{ raceToken: 'Q' }] } });
  await backend.restart();
  await day.status();
  expect(await standings()).toContain('Cid');
  await day.call('DeleteParticipantsFromList', { participants_tokens: ['3'] });
  await expect.poll(standings).not.toContain('Cid');
});

/** Calls `interrupt` instead of sending the next list to the cloud. */
function interruptNextList(interrupt: (send: () => Promise<Response>) => Promise<Response>): void {
  const { fetch } = globalThis;
  const spy = vi.spyOn(globalThis, 'fetch').mockImplementation((...request) => {
    const send = () => fetch(...request);
    if (!String(request[1]?.body).includes('mutation StorePublicLists')) return send();
    spy.mockRestore();
    return interrupt(send);
  });
}

test('removes a deleted participant from a list if TVK ended before the cloud confirmed it', async () => {
  const day = await publishedDay(CLASSICAL, RUNNERS);
  const isStored = new Promise<void>((resolve) => {
    interruptNextList(async (send) => {
      await send();
      resolve();
      return new Promise(() => {});
    });
  });
  void backend.backend.publications.publishByHand(day.store, 'participants', ['R']);
  await isStored;
  await backend.restart();
  await day.status();
  expect(await day.page('participants')).toContain('Bea');
  await day.call('DeleteParticipantsFromList', { participants_tokens: ['2'] });
  await expect.poll(() => day.page('participants')).not.toContain('Bea');
});

test('keeps the lists private after a reset of the event, even if one of them was just being sent', async () => {
  const day = await twoRaces();
  await day.control('MakeAthletesPublicationWithCore');
  let reset: Promise<unknown> | undefined;
  interruptNextList(async (send) => {
    reset = day.resetEvent();
    await pause();
    return send();
  });
  await day.call('MakeAthletesPublicationWithCore');
  expect(await reset).toBe('SUCCESS');
  expect(await day.page('')).toContain('No list has been published yet');

  await day.delete('2', 'Dee');
  await pause();
  expect(await day.page('')).toContain('No list has been published yet');
});

test('sends a list after the reset of the event if the operator publishes it during the reset', async () => {
  const day = await twoRaces();
  const { timing } = backend.backend;
  const saveSettings = timing.saveSettings.bind(timing);
  let published: Promise<unknown> | undefined;
  vi.spyOn(timing, 'saveSettings').mockImplementationOnce(async (...settings) => {
    published = day.control('MakeAthletesPublicationWithCore');
    await pause();
    return saveSettings(...settings);
  });
  expect(await day.resetEvent()).toBe('SUCCESS');
  expect(await published).toBe('SUCCESS');
  expect(await day.rows('participants')).toHaveLength(3);
});

test('publishes only the lists that contain a deleted participant', async () => {
  const day = await twoRaces();
  const names = async (race: string) =>
    (await day.rows('participants', race)).map((row) => row.split('|')[1]);
  await day.call('MakeAthletesPublicationWithCore');
  await day.change('2', { name: 'Bob' });
  await day.delete('Dee');
  await expect.poll(() => names('Q')).toEqual(['Eli']);
  expect(await names('R')).toContain('Bea');

  // The public list still contains a participant who has changed to another race.
  await day.change('3', { race_token: 'Q' });
  await backend.restart();
  await day.status();
  await day.delete('3');
  await expect.poll(() => names('R')).not.toContain('Cid');
});

test('does not publish a team cup again when a participant is deleted from one of its former races', async () => {
  const day = await twoRaces();
  for (const bib of ['1', '2', '3']) await day.change(bib, { team: 'Owls' });
  await day.read('E1 F 10:40:00', 'E2 F 10:41:00', 'E3 F 10:42:00');
  const save = (fields: object) =>
    day.call('SaveTeamCup', { team_cup: { ...createDefaultTeamCup(), name: 'Clubs', ...fields } });
  const { id } = (await save({ raceRules: [{ raceToken: 'R' }, { raceToken: 'Q' }] })) as { id: string };
  const publish = () => day.call('MakeTeamCupPublicationWithCore', { team_cup_id: id });
  await publish();
  const raceRules = [{ raceToken: 'R' }];
  await save({ id, raceRules });
  await publish();

  // The operator has not published this change yet.
  await save({ id, raceRules, scoringRules: { mode: 'TIME' } });
  await day.delete('Dee');
  await pause();
  expect((await day.rows('team_cup', id))[0]).toBe('1|Owls|6');
});

test('publishes group places only for groups that have their own ranking', async () => {
  const relay = { group_id: 'Relay', group_ids: ['Relay', 'VIP'] };
  const day = await publishedDay(CLASSICAL, [
    ...RUNNERS,
    { bib: '4', name: 'Owls', ...relay },
    { bib: '5', name: 'Foxes', ...relay },
  ]);
  const ranking_exclusions = ['OVERALL', 'GENDER', 'AGE_GROUP'];
  await day.call('NewGroup', { group: { label: 'Relay', is_rankable: true, ranking_exclusions } });
  await day.call('NewGroup', { group: { label: 'VIP', is_rankable: false } });
  await day.read('E1 F 10:40:00', 'E4 F 10:41:00', 'E5 F 10:42:00');
  expect(await day.control('MakeResultsPublicationWithCore')).toBe('SUCCESS');
  expect(await day.rows('results')).toEqual([
    '1|1|Ada &#60;b&#62;|F|W40|1|1||40:00',
    '|4|Owls|||||Relay 1|41:00',
    '|5|Foxes|||||Relay 2|42:00',
  ]);
  const results = await day.page('results');
  expect(results).toMatch(/<h3>Group: Relay<\/h3>.*Owls.*Foxes/);
  expect(results).toContain('Gender winners excluded from age group podiums');
  expect(results).not.toContain('VIP');
});
