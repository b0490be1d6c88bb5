import { toSnakeKey } from '../../renderer/domain/rules/toSnakeKey';
import { PARTICIPANT_STATUS } from '../../renderer/domain/rules/domainConstants';
import { mayBeSame } from '../../renderer/domain/rules/personNames';
import type { Resolvers } from '../generated/resolvers';
import { announceConfiguration, announceParticipants } from '../messages/announcements';
import { importParticipants } from '../participants/participantImport';
import {
  asDecidedNow,
  changeParticipants,
  checkParticipant,
  hasSameTexts,
  inStyle,
  newParticipant,
  withOwnChip,
  withSentFields,
} from '../participants/participantRecord';
import { Refusal } from '../refusals';
import { eventSpelling } from '../storage/eventSpelling';
import { isSameValue } from '../storage/recordChanges';
import { flagShownAt } from '../timing/lapsCourse';
import { deleteParticipant, moveReadings } from '../timing/ownerChanges';
import { withStatusOfPassings } from '../timing/participantStatus';
import { TimingDraft } from '../timing/timingDraft';
import { eventOf, type BackendContext } from './backendContext';

function saveAndAnnounce({ backend }: BackendContext, draft: TimingDraft): void {
  backend.timing.save(draft);
  announceParticipants(backend, draft.store);
}

export const participantChangeResolvers: Resolvers = {
  Mutation: {
    newParticipant: (_root, { event_token, participant }, context) => {
      const store = eventOf(context, event_token);
      const draft = new TimingDraft(store);
      const styled = inStyle(participant ?? {}, store.event.participant_data_style);
      const added = withSentFields(newParticipant(event_token), eventSpelling(store)(styled));
      checkParticipant(draft, added);
      draft.putParticipant(withOwnChip(store, added));
      moveReadings(draft);
      saveAndAnnounce(context, draft);
      return added.participant_token;
    },

    newParticipantsFromList: (_root, { event_token, participants, race_token, clean }, context) => {
      if (clean) throw new Refusal('An import never deletes participants.');
      const store = eventOf(context, event_token);
      if (race_token && !store.races.has(race_token)) throw new Refusal('RaceNotFound');
      const draft = new TimingDraft(store);
      const result = importParticipants(
        draft,
        participants.filter((participant) => participant !== null),
        race_token ?? null,
      );
      saveAndAnnounce(context, draft);
      return JSON.stringify(result);
    },

    saveParticipantInfo: (_root, { event_token, participant: input }, context) => {
      const store = eventOf(context, event_token);
      const old = store.participants.get(input?.participant_token ?? '');
      if (!input || !old) throw new Refusal('ParticipantNotFound');
      const changed = withSentFields(old, eventSpelling(store)(input));
      // A person who takes over the bib of a non-starter may still start.
      const isTakenOver = old.status === PARTICIPANT_STATUS.DID_NOT_START && !mayBeSame(old, changed);
      const next = asDecidedNow(old, isTakenOver ? withStatusOfPassings(changed) : changed);
      if (isSameValue(old, next)) return 'SUCCESS';

      const draft = new TimingDraft(store);
      checkParticipant(draft, next);
      const race = draft.race(old.race_token);
      const renumbersLaps =
        Boolean(old.tt_initial_section_missing) !== Boolean(next.tt_initial_section_missing);
      const isFlagUp = race !== undefined && flagShownAt(race) !== null;
      if (renumbersLaps && isFlagUp && store.passingsOf(old.participant_token).size > 0) {
        throw new Refusal('ExistingCheckeredReviewRequired');
      }
      draft.putParticipant(withOwnChip(store, next));
      moveReadings(draft);
      saveAndAnnounce(context, draft);
      return 'SUCCESS';
    },

    deleteParticipantsFromList: async (_root, { event_token, participants_tokens }, context) => {
      const store = eventOf(context, event_token);
      const tokens = participants_tokens
        .filter((token) => token !== null)
        .filter((token) => store.participants.has(token));
      if (tokens.length === 0) throw new Refusal('ParticipantsNotFound');
      await context.backend.timing.changeEach(store, tokens, deleteParticipant);
      announceParticipants(context.backend, store);
      return 'SUCCESS';
    },

    applyParticipantDataStyleToParticipants: async (_root, { event_token }, context) => {
      const store = eventOf(context, event_token);
      const tokens = [...store.participants.keys()];
      const updated = await changeParticipants(store, tokens, (participant) => {
        const styled = inStyle(participant, store.event.participant_data_style);
        return hasSameTexts(participant, styled) ? participant : styled;
      });
      announceParticipants(context.backend, store);
      return JSON.stringify({ updated, unchanged: tokens.length - updated });
    },

    newCustomField: (_root, { event_token, field_name }, context) => {
      const store = eventOf(context, event_token);
      const label = field_name.trim();
      if (!label) throw new Refusal('A custom field needs a label.');
      const labels = store.event.custom_fields ?? [];
      if (labels.some((other) => toSnakeKey(other) === toSnakeKey(label))) {
        throw new Refusal('The custom field "{{name}}" already exists.', label);
      }
      store.save({ event: { custom_fields: [...labels, label] } });
      announceConfiguration(context.backend, store, { fields: ['custom_fields'] });
      return 'SUCCESS';
    },

    deleteCustomField: (_root, { event_token, field_name }, context) => {
      const store = eventOf(context, event_token);
      const labels = store.event.custom_fields ?? [];
      store.save({ event: { custom_fields: labels.filter((label) => label !== field_name) } });
      announceConfiguration(context.backend, store, { fields: ['custom_fields'] });
      return 'SUCCESS';
    },
  },
};
