import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { Race, RaceCheckpointInput } from '../../renderer/domain/generated/records';
import { EVENT_STATUS, RACE_FLAG } from '../../renderer/domain/rules/domainConstants';
import type { Resolvers } from '../generated/resolvers';
import { announceConfiguration, announceRace } from '../messages/announcements';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import { changedFields, withFields } from '../storage/recordChanges';
import type { EventRecords, StoredRace, StoredSegment } from '../storage/records';
import { newToken } from '../storage/timingDatabase';
import { flagShownAt } from '../timing/lapsCourse';
import { TimingDraft } from '../timing/timingDraft';
import { eventOf, type BackendContext } from './backendContext';
import { segmentsToMove } from './segmentEnds';
import { checkRaceOrder } from './segments';

/** Represents the whole event in menus. */
const ALL_RACES: Race = { race_token: 'all', name: 'All', checkpoints: [], process_passings: false };

const DISPLAY_FIELDS = ['name', 'aliases', 'course', 'exclude_winners', 'podium_top_n', 'race_duration'];
/**
 * Opening or closing a race only affects new readings. After a change of any field that is not listed here, stored
 * readings are classified again.
 */
const NOT_CLASSIFIED_AGAIN = [...DISPLAY_FIELDS, 'process_passings', 'switches', 'type', 'lap_length_meters'];
const LIVE_FIELDS = ['process_passings', 'start_timestamp', 'duration_limit_ms', 'cutoff_marks_finish'];

const withIds = (checkpoints: readonly RaceCheckpointInput[] | null | undefined) =>
  (checkpoints ?? []).map((entry) => ({
    ...entry,
    race_checkpoint_id: entry.race_checkpoint_id || newToken(),
  }));

function checkRace(race: StoredRace, store: EventStore) {
  if (!race.name?.trim()) throw new Refusal('A name for the race is required');
  for (const { checkpoint_token } of race.checkpoints ?? []) {
    if (!store.checkpoints.has(checkpoint_token ?? '')) {
      throw new Refusal('The race has a checkpoint that the event no longer has.');
    }
  }
}

function createRace(
  context: BackendContext,
  store: EventStore,
  race: StoredRace,
  segments: StoredSegment[] = [],
): 'SUCCESS' {
  checkRace(race, store);
  checkRaceOrder(segments);
  store.save({ put: { races: [race], segments } });
  const { race_token } = race;
  const fields = segments.length > 0 ? [`races.${race_token}`, 'segments'] : [`races.${race_token}`];
  announceRace(context.backend, store, race);
  announceConfiguration(context.backend, store, { fields, races: [race_token], structural: true });
  return 'SUCCESS';
}

const newRace = (sent: { checkpoints?: readonly RaceCheckpointInput[] | null }): StoredRace => ({
  process_passings: false,
  flag: RACE_FLAG.GREEN,
  pauses: [],
  ...sent,
  checkpoints: withIds(sent.checkpoints),
  race_token: newToken(),
});

interface GenerateFlags {
  generate_segments?: boolean | null;
  generate_results_views?: boolean | null;
}

/** The page creates the segments and sends them with the race. */
function refuseToGenerate({ generate_segments, generate_results_views }: GenerateFlags) {
  if (generate_segments || generate_results_views) throw new Refusal('CloudOnly');
}

/** Null clears the start time. An invalid string is refused. */
function startOf(text: string | null | undefined): string | null | undefined {
  if (!text) return text;
  const at = wallClockMillis(text);
  if (at === null) throw new Refusal('The start time is not valid.');
  return formatWallClock(at);
}

/** Screens that showed only this race are returned as `emptied`, because they would otherwise show all races. */
function screensWithout(screens: Iterable<EventRecords['screens']>, race_token: string) {
  const isOther = (entry: { race_token?: string | null }) => entry.race_token !== race_token;
  const kept: EventRecords['screens'][] = [];
  const emptied: string[] = [];
  for (const screen of screens) {
    const { race_tokens, podium_types, checkpoint_tokens } = screen;
    const next = {
      ...screen,
      race_tokens: race_tokens?.filter((token) => token !== race_token),
      podium_types: podium_types?.filter(isOther),
      checkpoint_tokens: checkpoint_tokens?.filter(isOther),
    };
    const fields = ['race_tokens', 'podium_types', 'checkpoint_tokens'] as const;
    const shrunk = fields.filter((field) => next[field]?.length !== screen[field]?.length);
    if (shrunk.some((field) => next[field]?.length === 0)) emptied.push(screen.screen_token);
    else if (shrunk.length > 0) kept.push(next);
  }
  return { kept, emptied };
}

export const raceResolvers: Resolvers = {
  Query: {
    getRacesList: (_root, { event_token, include_all }, context) => {
      const races = [...eventOf(context, event_token).races.values()];
      return include_all ? [ALL_RACES, ...races] : races;
    },
    getRaceInfo: (_root, { event_token, race_token }, context) =>
      eventOf(context, event_token).races.get(race_token) ?? null,
  },
  Mutation: {
    newRace: (_root, { event_token, race, ...flags }, context) => {
      refuseToGenerate(flags);
      return createRace(context, eventOf(context, event_token), newRace(race));
    },

    newRaceWithSegments: (_root, { event_token, race, segments }, context) => {
      const stored = newRace(race);
      const { race_token } = stored;
      return createRace(
        context,
        eventOf(context, event_token),
        stored,
        segments.map(({ client_segment_id: _unused, ...segment }) => ({
          ...segment,
          race_token,
          segment_token: newToken(),
        })),
      );
    },

    saveRace: async (_root, { event_token, race_token, race: sent, ...flags }, context) => {
      refuseToGenerate(flags);
      const store = eventOf(context, event_token);
      const old = store.races.get(race_token);
      if (!old) throw new Refusal('RaceNotFound');
      const next = withFields(old, {
        ...sent,
        start_timestamp: startOf(sent.start_timestamp),
        checkpoints: sent.checkpoints ? withIds(sent.checkpoints) : undefined,
      });
      checkRace(next, store);
      const changed = changedFields(old, next);
      // Pages that save a single field treat any response except "SUCCESS" as a failure.
      if (changed.length === 0) return sent.name === undefined ? 'SUCCESS' : 'NothingToSave';
      const hasPassings = () =>
        [...store.passings.values()].some((passing) => passing.race_token === race_token);
      const renumbersLaps = changed.includes('initial_finish_crossing');
      if (renumbersLaps && flagShownAt(old) !== null && hasPassings()) {
        throw new Refusal('ExistingCheckeredReviewRequired');
      }

      const draft = new TimingDraft(store);
      const isClassifiedAgain = changed.some((field) => !NOT_CLASSIFIED_AGAIN.includes(field));
      // This change is refused while the checkered flag is shown, so the operator may have removed the winner first.
      // The same participant must still be able to win with a later crossing.
      draft.putRace(renumbersLaps ? { ...next, winner_word: null } : next, isClassifiedAgain);
      const segments = changed.includes('checkpoints')
        ? segmentsToMove(store.segments.values(), old, next)
        : [];
      await context.backend.timing.saveSettings(draft, { put: { segments } });

      if (changed.some((field) => LIVE_FIELDS.includes(field))) {
        announceRace(context.backend, store, store.races.get(race_token) ?? next);
      }
      announceConfiguration(context.backend, store, {
        fields: changed.map((field) => `races.${race_token}.${field}`),
        races: [race_token],
        segments: segments.map(({ segment_token }) => segment_token),
        structural: changed.some((field) => !DISPLAY_FIELDS.includes(field) && field !== 'process_passings'),
      });
      return 'SUCCESS';
    },

    deleteRace: (_root, { event_token, race_token }, context) => {
      const store = eventOf(context, event_token);
      const race = store.races.get(race_token);
      if (!race) return 'SUCCESS';
      if (race.process_passings)
        throw new Refusal('A race that processes passings cannot be deleted. Close it first.');
      if (store.event.status === EVENT_STATUS.PUBLISHED && store.races.size === 1) {
        throw new Refusal('Race cannot be deleted. A published event needs at least one race');
      }
      const segments = [...store.segments.values()]
        .filter((segment) => segment.race_token === race_token)
        .map((segment) => segment.segment_token);

      const draft = new TimingDraft(store);
      draft.removeRace(race_token);
      const screens = screensWithout(store.screens.values(), race_token);
      context.backend.timing.save(draft, {
        put: { screens: screens.kept },
        remove: { segments, screens: screens.emptied },
      });
      announceRace(context.backend, store, race);
      announceConfiguration(context.backend, store, {
        fields: [`races.${race_token}`, 'segments', 'screens', 'participants'],
        races: [race_token],
        structural: true,
      });
      return 'SUCCESS';
    },
  },
};
