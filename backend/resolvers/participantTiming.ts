import { ALL_PARTICIPANT_STATUSES } from '../../renderer/domain/rules/domainConstants';
import type { Resolvers } from '../generated/resolvers';
import { announceParticipants } from '../messages/announcements';
import { asDecidedNow } from '../participants/participantRecord';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import type { StoredParticipant } from '../storage/records';
import { moveReadings, swapBibs, swapTimes } from '../timing/ownerChanges';
import { putWithStatus, setStatus, withStatusOfPassings } from '../timing/participantStatus';
import { TimingDraft } from '../timing/timingDraft';
import { eventOf, type BackendContext } from './backendContext';

function participantsWith(store: EventStore, tokens: readonly (string | null)[]): StoredParticipant[] {
  const participants = tokens.flatMap((token) => store.participants.get(token ?? '') ?? []);
  if (participants.length === 0) throw new Refusal('ParticipantsNotFound');
  return participants;
}

async function changeEach(
  { backend }: BackendContext,
  store: EventStore,
  tokens: readonly (string | null)[],
  change: (participant: StoredParticipant) => StoredParticipant,
): Promise<void> {
  const draft = new TimingDraft(store);
  for (const participant of participantsWith(store, tokens))
    putWithStatus(draft, participant, asDecidedNow(participant, change(participant)));
  await backend.timing.saveSettings(draft);
  announceParticipants(backend, store);
}

export const participantTimingResolvers: Resolvers = {
  Mutation: {
    changeParticipantsStatus: async (_root, { event_token, participants_tokens, new_status }, context) => {
      const { status, status_reason = null } = new_status;
      if (!(ALL_PARTICIPANT_STATUSES as readonly string[]).includes(status)) {
        throw new Refusal('"{{name}}" is not a participant status.', status);
      }
      const store = eventOf(context, event_token);
      const change = (participant: StoredParticipant) => setStatus(store, participant, status, status_reason);
      // A note must be saved even if the status sent with it is outdated.
      const isRefused = (participant: StoredParticipant) => change(participant).status !== status;
      if (!status_reason && participantsWith(store, participants_tokens).some(isRefused)) {
        throw new Refusal('The passings of this participant result in a different status.');
      }
      await changeEach(context, store, participants_tokens, change);
      return 'SUCCESS';
    },

    resetParticipantsStatusBasedOnPassings: async (_root, { event_token, participants_tokens }, context) => {
      const store = eventOf(context, event_token);
      const change = (participant: StoredParticipant) => withStatusOfPassings(participant);
      await changeEach(context, store, participants_tokens, change);
      return 'SUCCESS';
    },

    swapParticipantsBibs: (_root, { event_token, swap_info }, context) => {
      const store = eventOf(context, event_token);
      const first = store.participantByBib(swap_info.participant1_bib);
      const second = store.participantByBib(swap_info.participant2_bib);
      if (!first) throw new Refusal('Participant1NotFound');
      if (!second) throw new Refusal('Participant2NotFound');
      if (first === second) throw new Refusal('SameParticipant');

      const draft = new TimingDraft(store);
      if (swap_info.mode === 'TIME') {
        const isSameRace = first.race_token && first.race_token === second.race_token;
        if (!isSameRace) throw new Refusal('ParticipantsNotSameRace');
        swapTimes(draft, first, second);
      } else if (swap_info.mode === 'BIB') swapBibs(draft, first, second);
      else throw new Refusal('"{{name}}" is not a way to swap participants.', swap_info.mode);
      context.backend.timing.save(draft);
      announceParticipants(context.backend, store);
      return 'SUCCESS';
    },

    changeParticipantsRace: (_root, { event_token, race_token, participants_tokens }, context) => {
      const store = eventOf(context, event_token);
      if (!store.races.has(race_token)) throw new Refusal('The race was not found.');
      const draft = new TimingDraft(store);
      const moved = participantsWith(store, participants_tokens).map((participant) => ({
        ...participant,
        race_token,
        race_id: race_token,
      }));
      for (const participant of moved) draft.putParticipant(participant);
      moveReadings(draft);
      context.backend.timing.save(draft);
      announceParticipants(context.backend, store);
      return 'SUCCESS';
    },
  },
};
