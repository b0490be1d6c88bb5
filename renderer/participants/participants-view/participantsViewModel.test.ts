/*
 * Checks the pure functions behind the participants view: counting the summary, validating stored
 * filters, building the page query and overriding statuses after a reset. One small summary is run
 * through the real chart builders, and the resulting segments decide which stored filters count as
 * valid. The tests therefore also depend on how those builders group and drop values.
 */
import { describe, expect, it } from 'vitest';
import { demographicsDistributionsFromSummary } from '../../grids/statistics/demographics';
import { buildStatusChartItems } from '../../grids/statistics/statusDistribution';
import { darkTheme as theme } from '../../ui/theme/darkTheme';
import type { ParticipantRow } from '../participantOperations';
import {
  effectiveFilters,
  filterCorrections,
  participantsPageVariables,
  registeredCount,
  statusCounts,
  withResetOverride,
  type StoredFilters,
} from './participantsViewModel';

/**
 * Returns the key itself, so no translations need to be loaded.
 */
const t = ((key: string) => key) as never;
/**
 * OTHER has the largest count on purpose of the check below: it must not show up in any bucket or
 * in the registered total.
 */
const summary = {
  total_participants: [{ value: 'TOTAL', count: 5 }],
  status_summary: [
    { value: 'DNS', count: 1 },
    { value: 'DNF', count: 1 },
    { value: 'IN_RACE', count: 3 },
    { value: 'OTHER', count: 9 },
  ],
  time_adjustments_summary: [{ value: 'PENALTY', count: 2 }],
};
/**
 * There are no group rows here, so a filter by group has nothing to match.
 */
const distributions = demographicsDistributionsFromSummary({
  genderRows: [{ value: 'F', count: 5 }],
  ageGroupRows: [{ value: 'F40', count: 5 }],
  t,
  theme,
});
const statusItems = buildStatusChartItems({ counts: statusCounts(summary), participantsCount: 5, t, theme });

describe('the summary of the participants view', () => {
  it('counts all participants who are out of the race as one group', () => {
    expect(registeredCount(summary)).toBe(5);
    // DNS and DNF add up to 1 + 1 = 2. The 2 penalties come on top of the statuses, so the buckets
    // sum to 7 for 5 participants.
    expect(statusCounts(summary)).toEqual({ DID_NOT: 2, IN_RACE: 3, PENALTY: 2 });
  });
});

describe('filters stored with a tab', () => {
  // Runs both steps in the order the view does: first the filters that apply, then the corrections
  // that follow from them.
  const read = (stored: StoredFilters) => {
    const filters = effectiveFilters(stored, statusItems, distributions);
    return { filters, corrections: filterCorrections(stored, filters, distributions) };
  };

  it('apply if the donut chart still has their segment', () => {
    const age = { mode: 'age_group', value: 'F40' };
    // Uses the older statusFilters key with an array, so this also covers the fallback to that
    // key.
    const { filters, corrections } = read({
      statusFilters: ['DID_NOT'],
      participantDemographicsMode: 'age_group',
      participantDemographicsFilter: age,
    });
    expect(filters).toEqual({
      statusFilter: 'DID_NOT',
      demographicsMode: 'age_group',
      demographicsFilter: age,
    });
    expect(corrections).toEqual({});
  });

  it('are reset when no participants match them', () => {
    const { filters, corrections } = read({
      participantStatusFilter: 'TIME_BONUS',
      participantDemographicsMode: 'group',
      participantDemographicsFilter: { mode: 'group', value: 'ELITE' },
    });
    expect(filters).toEqual({ statusFilter: null, demographicsMode: 'gender', demographicsFilter: null });
    // Each dropped value is written back explicitly, with null for the filters and the fallback
    // mode for the demographics.
    expect(corrections).toEqual({
      participantStatusFilter: null,
      participantDemographicsFilter: null,
      participantDemographicsMode: 'gender',
    });
  });

  it('are sent with the request for a page of participants', () => {
    const { filters } = read({ participantStatusFilter: 'PENALTY' });
    const request = { event_token: 'e', raceToken: '', page: 2, pageSize: 250, search: '', filters };
    // Page 2 is the third page, so the offset is 2 * 250 = 500. The empty race token and search
    // text become null.
    expect(participantsPageVariables(request)).toEqual({
      event_token: 'e',
      race_token: null,
      offset: 500,
      limit: 250,
      search: null,
      status: 'PENALTY',
      demographics_mode: null,
      demographics_value: null,
    });
  });
});

it('shows the participants of a reset race as not started', () => {
  const rows = [
    { participant_token: '1', race_token: 'a', participant_status: 'DNF', status_reason: 'Injured' },
    { participant_token: '2', race_token: 'b', participant_status: 'DNF' },
  ] as ParticipantRow[];
  const statuses = (raceToken: string | null) =>
    withResetOverride(rows, { id: 1, raceToken }).map((row) => row.participant_status);
  // Only the row of race a changes; a null race token resets both rows.
  expect(statuses('a')).toEqual(['NOT_STARTED', 'DNF']);
  expect(statuses(null)).toEqual(['NOT_STARTED', 'NOT_STARTED']);
  // toBe checks identity: without an override, the very same array comes back and no rows are
  // copied.
  expect(withResetOverride(rows, null)).toBe(rows);
});
