import type {
  FilterInput,
  Participant,
  ParticipantsRegistrationSummary,
} from '../../renderer/domain/generated/records';
import { byBib } from '../../renderer/domain/results/resultRows';
import { matchesStatusBucket } from '../../renderer/domain/rules/participantStatistics';
import { PERSONAL_FIELDS } from '../accounts/callers';
import { columnFilter } from '../../renderer/domain/contracts/columnFilter';
import { withKioskBib } from '../../renderer/domain/rules/kioskBib';
import type { Resolvers } from '../generated/resolvers';
import { demographicsOf, demographicsFilter, ValueCounts } from '../readmodels/demographics';
import { pageOf } from '../readmodels/lists';
import { closestBibFirst, matchesSearch } from '../readmodels/search';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import type { StoredParticipant } from '../storage/records';
import { eventOf, type BackendContext } from './backendContext';

const MAX_FILTERS = 10;

type Filters = readonly (FilterInput | null)[] | null | undefined;

/** Remote clients may not filter by personal fields, because the results would reveal their values. */
function filteredParticipants(
  { remoteClient }: BackendContext,
  store: EventStore,
  filters: Filters,
): StoredParticipant[] {
  const activeFilters = (filters ?? []).filter((filter) => filter !== null);
  const isHidden = activeFilters.some(({ field_name }) => PERSONAL_FIELDS.has(field_name));
  if (remoteClient && (isHidden || activeFilters.length > MAX_FILTERS)) throw new Refusal('NotAuthorized');
  const participants = [...store.participants.values()];
  if (activeFilters.length === 0) return participants;
  return participants.filter((participant) =>
    activeFilters.every(
      ({ field_name, value }) => (participant[field_name as keyof Participant] ?? null) === (value ?? null),
    ),
  );
}

function registrationSummary(
  store: EventStore,
  participants: readonly StoredParticipant[],
): ParticipantsRegistrationSummary {
  const statuses = new ValueCounts();
  const adjustments = new ValueCounts();
  const teams = new ValueCounts();
  const clubs = new ValueCounts();
  const races = new ValueCounts();

  for (const participant of participants) {
    statuses.add(participant.status);
    const seconds = participant.penalty_or_reward_time_seconds ?? 0;
    if (seconds !== 0) adjustments.add(seconds > 0 ? 'PENALTY' : 'TIME_BONUS');
    teams.add(participant.team?.trim());
    clubs.add(participant.club?.trim());
    races.add(participant.race_token);
  }
  const { genderRows, ageGroupRows, groupRows } = demographicsOf(participants);
  return {
    total_participants: [{ value: 'TOTAL', count: participants.length }],
    status_summary: statuses.rows,
    time_adjustments_summary: adjustments.rows,
    genders_summary: genderRows,
    age_groups_summary: ageGroupRows,
    groups_summary: groupRows,
    teams_summary: teams.rows,
    clubs_summary: clubs.rows,
    // Some clients look up races by token, others by name.
    races_summary: races.rows.flatMap((row) => [
      row,
      { value: store.races.get(row.value ?? '')?.name ?? null, count: row.count },
    ]),
  };
}

export const participantResolvers: Resolvers = {
  Query: {
    getParticipantInfo: (_root, { event_token, participant_token, bib, chip }, context) => {
      const store = eventOf(context, event_token);
      const participant = participant_token
        ? store.participants.get(participant_token)
        : (store.participantByBib(bib) ?? store.participantByChip(chip));
      return participant ?? null;
    },

    getKioskParticipants: (_root, { event_token, bib }, context) =>
      withKioskBib([...eventOf(context, event_token).participants.values()], bib),

    getParticipantsList: (_root, { event_token, filter }, context) =>
      filteredParticipants(context, eventOf(context, event_token), filter).sort(byBib),

    getParticipantsPage: (
      _root,
      { event_token, race_token, search, column_filter, status, ...page },
      context,
    ) => {
      const store = eventOf(context, event_token);
      const matches = matchesSearch(search);
      const isInSlice = demographicsFilter(page, store.event);
      const passesColumns = columnFilter(column_filter);
      const matching = [...store.participants.values()].filter(
        (participant) =>
          (!race_token || participant.race_token === race_token) &&
          (!status || matchesStatusBucket(participant, status)) &&
          isInSlice(participant) &&
          passesColumns(participant) &&
          matches(participant),
      );
      return pageOf(closestBibFirst(matching.sort(byBib), search), page);
    },

    getParticipantsRegistrationSummary: (_root, { event_token, filter }, context) => {
      const store = eventOf(context, event_token);
      return registrationSummary(store, filteredParticipants(context, store, filter));
    },

    getCustomFieldsList: (_root, { event_token }, context) =>
      eventOf(context, event_token).event.custom_fields ?? [],

    // Photos are stored in the cloud.
    getParticipantPhotoAccess: () => null,
  },
};
