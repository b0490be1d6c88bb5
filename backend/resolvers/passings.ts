import type { Passing, ValueCount } from '../../renderer/domain/generated/records';
import { isValidPassingStatus } from '../../renderer/domain/rules/statuses';
import { DEVICE_TOKEN, PASSING_STATUS, PASSING_TYPE } from '../../renderer/domain/rules/domainConstants';
import type { QueryGetPassingsFeedArgs, Resolvers } from '../generated/resolvers';
import { Refusal } from '../refusals';
import { SIMULATOR } from '../simulation/simulatedReadings';
import type { EventStore } from '../storage/eventStore';
import type { StoredPassing } from '../storage/records';
import { isDecidedByHand } from '../timing/course';
import { wasReadElsewhere, type NewReading } from '../timing/newReadings';
import { passingRecord } from '../timing/passingRecord';
import { isWorn } from '../timing/readingOwner';
import { invalidatePassings, validatePassings } from '../timing/passingStatus';
import { TimingDraft } from '../timing/timingDraft';
import { eventOf, type BackendContext } from './backendContext';
import { lazyList } from './longLists';
import { newestFirst, passingsPage } from './passingsPage';

const SET_BY_HAND = {
  [PASSING_STATUS.VALIDATED_BY_USER]: validatePassings,
  [PASSING_STATUS.INVALIDATED_BY_USER]: invalidatePassings,
};

function passingsWith(store: EventStore, tokens: readonly (string | null)[]): StoredPassing[] {
  const passings = tokens.flatMap((token) => store.passings.get(token ?? '') ?? []);
  if (passings.length === 0) throw new Refusal('The passing was not found.');
  return passings;
}

/** Passings that the operator validated or invalidated change only if a single passing is selected. */
const keepsDecisions = (tokens: readonly (string | null)[]) => tokens.length > 1;

function knownCheckpoint(store: EventStore, checkpointToken: string | null | undefined): string {
  if (checkpointToken && store.checkpoints.has(checkpointToken)) return checkpointToken;
  throw new Refusal('The checkpoint was not found.');
}

function statusesOf(passings: Iterable<StoredPassing>): ValueCount[] {
  const counts = new Map<string, number>();
  for (const { status } of passings) counts.set(status, (counts.get(status) ?? 0) + 1);
  return [...counts].map(([value, count]) => ({ value, count }));
}

function* passingsFeed(
  store: EventStore,
  { cursor, before, limit, race_token, checkpoint_token }: Omit<QueryGetPassingsFeedArgs, 'event_token'>,
): Generator<Passing> {
  let count = 0;
  for (const passing of store.newestPassings(cursor, before)) {
    if (limit != null && count >= limit) return;
    if (race_token && passing.race_token !== race_token) continue;
    if (checkpoint_token && passing.checkpoint_token !== checkpoint_token) continue;
    count += 1;
    yield passingRecord(store, passing);
  }
}

function addReading({ backend }: BackendContext, store: EventStore, reading: NewReading): 'SUCCESS' {
  backend.timing.addReading(store, reading);
  return 'SUCCESS';
}

export const passingResolvers: Resolvers = {
  Query: {
    getPassingsFeed: (_root, { event_token, ...options }, context) =>
      lazyList(passingsFeed(eventOf(context, event_token), options)),

    getCheckpointPassingsPage: (_root, { event_token, ...options }, context) =>
      passingsPage(eventOf(context, event_token), options),

    getPassingsByParticipant: (_root, { event_token, participant_token }, context) => {
      const store = eventOf(context, event_token);
      const passings = [...store.passingsOf(participant_token).values()];
      return passings.sort(newestFirst).map((passing) => passingRecord(store, passing));
    },

    getPassingsCount: (_root, { event_token, checkpoint_token, device_token, ...lists }, context) => {
      const races = lists.race_tokens && new Set(lists.race_tokens);
      const participants = lists.participant_tokens && new Set(lists.participant_tokens);
      const competing = new Set<string>();
      const count = { passings: 0, simulated: 0 };
      for (const passing of eventOf(context, event_token).passings.values()) {
        const { participant_token } = passing;
        if (passing.type === PASSING_TYPE.SYSTEM) continue;
        if (races && !races.has(passing.race_token ?? '')) continue;
        if (participants && !participants.has(participant_token ?? '')) continue;
        if (checkpoint_token && passing.checkpoint_token !== checkpoint_token) continue;
        if (device_token && passing.device_token !== device_token) continue;
        count.passings += 1;
        if (passing.device_token === SIMULATOR) count.simulated += 1;
        if (participant_token && isValidPassingStatus(passing.status)) competing.add(participant_token);
      }
      return { ...count, participants: competing.size };
    },

    getPassingsReadElsewhere: (_root, { event_token, passing_tokens }, context) => {
      const store = eventOf(context, event_token);
      const isKept = (passing: StoredPassing) => keepsDecisions(passing_tokens) && isDecidedByHand(passing);
      const passings = passingsWith(store, passing_tokens).filter((passing) => !isKept(passing));
      return passings.filter((passing) => wasReadElsewhere(store, passing)).length;
    },

    getImportedPassingsStatistics: (_root, { event_token, device_token }, context) =>
      statusesOf(context.backend.timing.importedPassings(eventOf(context, event_token), device_token)),

    getPassingsStatisticsByEvent: (_root, { event_token }, context) => {
      const { passings } = eventOf(context, event_token);
      return {
        passings_statistics: statusesOf(passings.values()),
        total_passings: [{ value: 'total_passings', count: passings.size }],
      };
    },
  },

  Mutation: {
    addManualPassingV2: (_root, { event_token, checkpoint_token, passing }, context) => {
      const store = eventOf(context, event_token);
      return addReading(context, store, {
        ...passing,
        checkpoint_token: knownCheckpoint(store, checkpoint_token),
        type: PASSING_TYPE.MANUAL,
        device_token: DEVICE_TOKEN.MANUAL,
      });
    },

    addFloatingPassingV2: (_root, { event_token, passing }, context) =>
      addReading(context, eventOf(context, event_token), {
        ...passing,
        type: PASSING_TYPE.FLOATING,
        device_token: DEVICE_TOKEN.MANUAL,
      }),

    savePassing: (_root, { event_token, participant_token, passing }, context) => {
      const store = eventOf(context, event_token);
      const { bib, chip, timestamp, status, lap_id, lap_no, virtual_lap, closes_lap } = passing;
      const participant = store.participants.get(participant_token);
      if (!participant) throw new Refusal('ParticipantNotFound');
      if (status && status !== PASSING_STATUS.VALIDATED_BY_USER) {
        throw new Refusal('A passing added by hand is always validated by the user.');
      }
      return addReading(context, store, {
        bib,
        chip,
        timestamp,
        checkpoint_token: knownCheckpoint(store, passing.checkpoint_token),
        type: PASSING_TYPE.MANUAL,
        device_token: DEVICE_TOKEN.MANUAL,
        by_hand: { participant, lap: { lap_id, lap_no, virtual_lap, closes_lap } },
      });
    },

    addPassingsFromListV2: async (_root, { event_token, passings, quietly }, context) => {
      const store = eventOf(context, event_token);
      const readings = passings.flatMap((passing): NewReading[] => {
        if (!passing) return [];
        const { bib, chip, timestamp, device_metadata, device_token } = passing;
        const type = PASSING_TYPE.BACKUP_FILE;
        return [
          { type, timestamp, bib, chip, device_metadata, device_token: device_token ?? DEVICE_TOKEN.IMPORT },
        ];
      });
      // A power cut must not lose a list that was accepted.
      await context.backend.timing.importReadings(store, readings, quietly === true);
      return 'SUCCESS';
    },

    changePassingsStatus: (_root, { event_token, passing_tokens, new_status }, context) => {
      const store = eventOf(context, event_token);
      if (!Object.hasOwn(SET_BY_HAND, new_status)) {
        throw new Refusal('Only VALIDATED_BY_USER and INVALIDATED_BY_USER can be set by hand.');
      }
      const draft = new TimingDraft(store);
      SET_BY_HAND[new_status as keyof typeof SET_BY_HAND](draft, passingsWith(store, passing_tokens));
      context.backend.timing.save(draft);
      return 'SUCCESS';
    },

    deletePassings: async (_root, { event_token, participant_token, passing_tokens }, context) => {
      const store = eventOf(context, event_token);
      const passings = passingsWith(store, passing_tokens);
      const belongsToParticipant = (passing: StoredPassing) =>
        participant_token === '-' || passing.participant_token === participant_token;
      if (!passings.every(belongsToParticipant))
        throw new Refusal('The passing belongs to another participant.');
      context.backend.timing.transferDecisions(store, passings, true);
      await context.backend.timing.changeEach(store, passings, (draft, { passing_token }) =>
        draft.removePassing(passing_token),
      );
      return 'SUCCESS';
    },

    reprocessPassingsV2: async (_root, { event_token, passing_tokens, to_present_checkpoints }, context) => {
      const store = eventOf(context, event_token);
      await context.backend.timing.reprocess(store, passingsWith(store, passing_tokens), {
        isMoved: to_present_checkpoints === true,
        keepsDecisions: keepsDecisions(passing_tokens),
      });
      return 'SUCCESS';
    },

    addPassingExt: (_root, { passing }, context) => {
      if (!passing) throw new Refusal('No passing was selected.');
      const store = eventOf(context, passing.event_token);
      const { passing_token, ...reading } = passing;
      const isKnownChip = [passing.chip, passing.epc].some((chip) => chip && isWorn(store, chip));
      const stored = context.backend.timing.addReading(store, {
        ...reading,
        // The cloud derived this bib from the chip, so it is only used if the chip is unknown here.
        bib: isKnownChip ? null : passing.bib,
        source_token: passing_token ?? undefined,
        type: PASSING_TYPE.CLOUD,
        device_token: passing.device_token ?? DEVICE_TOKEN.CLOUD,
        device_interface: passing.device_interface ?? 'CLOUD',
      });
      return passingRecord(store, stored);
    },
  },
};
