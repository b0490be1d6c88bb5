import { ApolloClient, ApolloLink, InMemoryCache, type DocumentNode } from '@apollo/client';
import { of } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  GetAgeGroupsListDocument,
  GetRaceInfoDocument,
  GetRacesListDocument,
  GetResultsPanelStateDocument,
} from '../generated/graphql';
import { configurationRefetchGroups, normalizeEventConfigurationChange } from './configurationChange';
import { fanOutEventConfigurationChange } from './eventConfigurationChanges';

describe('configurationRefetchGroups', () => {
  const stale = (message: object) => configurationRefetchGroups(normalizeEventConfigurationChange(message));

  it.each<[object, string[], string[]]>([
    [
      { changed_fields: ['races.R1.start_timestamp'] },
      ['GetRacesList', 'GetRaceDashboardCompactState', 'GetCheckpointsRacesAssignationDetailed'],
      ['GetResultsByRacePage', 'GetGroupsList'],
    ],
    [{ changed_fields: ['gender_mapping'] }, ['GetResultsByRacePage'], ['GetRacesList']],
    [{ changed_fields: ['groups'] }, ['GetGroupsList', 'GetResultsPanelState'], []],
    [{ structural: true }, ['GetResultsPanelState'], ['GetSegmentsList']],
    [
      { change_semantics: { structural_race_tokens: [] } },
      ['GetEventConfiguration'],
      ['GetResultsPanelState'],
    ],
    [{ changed_fields: ['devices.D1'] }, ['GetCompanyCloudDevicesList'], []],
    [{ changed_fields: ['devices.D1.name'] }, ['GetEventDevicesList'], ['GetCompanyCloudDevicesList']],
    [
      { timing_deltas: JSON.stringify({ devices: [{ operation: 'remove' }] }) },
      ['GetCompanyCloudDevicesList'],
      [],
    ],
    [{ affected: { segment_tokens: [' S1 ', ''] } }, ['GetSegmentsList', 'GetResultsPanelState'], []],
  ])('returns the queries that a change affects: %o', (message, contained, missing) => {
    const operations = [...stale(message)];
    expect(operations).toEqual(expect.arrayContaining(contained));
    expect(operations.filter((name) => missing.includes(name))).toEqual([]);
  });
});

describe('refetching active queries', () => {
  let sent: string[];
  let client: ApolloClient;

  beforeEach(() => {
    vi.useFakeTimers();
    sent = [];
    const link = new ApolloLink(({ operationName, variables }) => {
      sent.push([operationName, variables.race_token ?? variables.event_token].join(' '));
      return of({
        data: { getRacesList: [], getAgeGroupsList: [], getRaceInfo: null, getResultsPanelState: null },
      });
    });
    client = new ApolloClient({ link, cache: new InMemoryCache() });
  });
  afterEach(() => vi.useRealTimers());

  async function show(query: DocumentNode, variables: object) {
    client.watchQuery({ query, variables }).subscribe({ error: () => {} });
    await vi.advanceTimersByTimeAsync(0);
  }

  it('refetches each affected query only once after several quick changes', async () => {
    await show(GetRacesListDocument, { event_token: 'e1' });
    await show(GetRacesListDocument, { event_token: 'other' });
    await show(GetRaceInfoDocument, { event_token: 'e1', race_token: 'R1' });
    await show(GetRaceInfoDocument, { event_token: 'e1', race_token: 'R2' });
    await show(GetAgeGroupsListDocument, { event_token: 'e1' });
    await show(GetResultsPanelStateDocument, { event_token: 'e1', race_token: 'R1' });
    sent = [];

    const change = { event_token: 'e1', affected_race_tokens: ['R1'] };
    fanOutEventConfigurationChange(client, { ...change, structural: true });
    await vi.advanceTimersByTimeAsync(60);
    fanOutEventConfigurationChange(client, { event_token: 'e1', changed_fields: ['age_groups'] });
    fanOutEventConfigurationChange(client, { changed_fields: ['age_groups'] });
    await vi.advanceTimersByTimeAsync(99);
    expect(sent).toEqual([]);
    await vi.advanceTimersByTimeAsync(1);
    expect(sent.sort()).toEqual([
      'GetAgeGroupsList e1',
      'GetRaceInfo R1',
      'GetRacesList e1',
      'GetResultsPanelState R1',
    ]);
  });
});
