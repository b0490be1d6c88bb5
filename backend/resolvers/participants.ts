import type {
  FilterInput,
  Participant,
  ParticipantsRegistrationSummary,
  ValueCount,
} from '../../renderer/domain/generated/records';
import { getParticipantGroupIds } from '../../renderer/domain/rules/participantGroupRules';
import {
  matchesDemographics,
  matchesStatusBucket,
  NO_AGE_GROUP,
  NO_GROUP,
  type DemographicsMode,
} from '../../renderer/domain/rules/participantStatistics';
import type { Resolvers } from '../generated/resolvers';
import { eventOf, type BackendContext } from '../server/backendContext';
import type { EventStore } from '../storage/eventStore';
import type { StoredParticipant } from '../storage/records';
import { matchesSearch } from './search';

/** Pages without a signed-in account, such as screens at the finish, see no personal data. */
const NOT_PUBLIC = {
  email: null,
  telephone: null,
  dob: null,
  yob: null,
  photo_asset_id: null,
  photo_status: null,
  photo_version: null,
  photo_updated_at: null,
};

const visibleTo = ({ caller }: BackendContext) =>
  caller.account
    ? (participant: StoredParticipant): Participant => participant
    : (participant: StoredParticipant): Participant => ({ ...participant, ...NOT_PUBLIC });

type Filters = readonly (FilterInput | null)[] | null | undefined;

function filteredParticipants(store: EventStore, filters: Filters): StoredParticipant[] {
  const wanted = (filters ?? []).filter((filter) => filter !== null);
  const participants = [...store.participants.values()];
  if (wanted.length === 0) return participants;
  return participants.filter((participant) =>
    wanted.every(
      ({ field_name, value }) => (participant[field_name as keyof Participant] ?? null) === (value ?? null),
    ),
  );
}

/** Bibs in the order of their numbers, those with letters last. */
export function byBib(a: Participant, b: Participant): number {
  const first = Number(a.bib || NaN);
  const second = Number(b.bib || NaN);
  if (first < second || (!Number.isNaN(first) && Number.isNaN(second))) return -1;
  if (first > second || (Number.isNaN(first) && !Number.isNaN(second))) return 1;
  return (a.bib ?? '') < (b.bib ?? '') ? -1 : 1;
}

class Counts {
  readonly #counts = new Map<string, number>();

  add(value: string | null | undefined): void {
    if (value) this.#counts.set(value, (this.#counts.get(value) ?? 0) + 1);
  }

  get rows(): ValueCount[] {
    return [...this.#counts].map(([value, count]) => ({ value, count }));
  }
}

function registrationSummary(store: EventStore, filters: Filters): ParticipantsRegistrationSummary {
  const participants = filteredParticipants(store, filters);
  const statuses = new Counts();
  const adjustments = new Counts();
  const genders = new Counts();
  const ageGroups = new Counts();
  const groups = new Counts();
  const teams = new Counts();
  const clubs = new Counts();
  const races = new Counts();

  for (const participant of participants) {
    statuses.add(participant.status);
    const seconds = participant.penalty_or_reward_time_seconds ?? 0;
    if (seconds !== 0) adjustments.add(seconds > 0 ? 'PENALTY' : 'TIME_BONUS');
    genders.add(participant.gender?.trim() || 'UNKNOWN');
    ageGroups.add(participant.age_group?.trim() || NO_AGE_GROUP);
    const memberships = getParticipantGroupIds(participant);
    for (const group of memberships.length > 0 ? memberships : [NO_GROUP]) groups.add(group);
    teams.add(participant.team?.trim());
    clubs.add(participant.club?.trim());
    races.add(participant.race_token);
  }
  return {
    total_participants: [{ value: 'TOTAL', count: participants.length }],
    status_summary: statuses.rows,
    time_adjustments_summary: adjustments.rows,
    genders_summary: genders.rows,
    age_groups_summary: ageGroups.rows,
    groups_summary: groups.rows,
    teams_summary: teams.rows,
    clubs_summary: clubs.rows,
    // Some readers look races up by token, others by name.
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
      return participant ? visibleTo(context)(participant) : null;
    },

    getParticipantsList: (_root, { event_token, filter }, context) =>
      filteredParticipants(eventOf(context, event_token), filter).sort(byBib).map(visibleTo(context)),

    getParticipantsPage: (_root, { event_token, race_token, search, status, ...page }, context) => {
      const store = eventOf(context, event_token);
      const isSought = matchesSearch(search);
      const demographics = page.demographics_value
        ? { mode: page.demographics_mode as DemographicsMode, value: page.demographics_value }
        : null;
      const matching = [...store.participants.values()].filter(
        (participant) =>
          (!race_token || participant.race_token === race_token) &&
          (!status || matchesStatusBucket(participant, status)) &&
          (!demographics || matchesDemographics(participant, demographics, store.event.gender_mapping)) &&
          isSought(participant),
      );
      const offset = page.offset ?? 0;
      const limit = page.limit ?? matching.length;
      const items = matching.sort(byBib).slice(offset, offset + limit);
      return { total_count: matching.length, offset, limit, items };
    },

    getParticipantsRegistrationSummary: (_root, { event_token, filter }, context) =>
      registrationSummary(eventOf(context, event_token), filter),

    getCustomFieldsList: (_root, { event_token }, context) =>
      eventOf(context, event_token).event.custom_fields ?? [],

    // Photos are kept in the cloud.
    getParticipantPhotoAccess: () => null,
  },
};
