import { getParticipantGroupIds } from '../../renderer/domain/rules/participantGroupRules';
import type { Resolvers } from '../generated/resolvers';
import { announceConfiguration } from '../messages/announcements';
import { Refusal } from '../refusals';
import { withCorrectedSpelling, labelLike } from '../storage/eventSpelling';
import { isSameValue, withFields } from '../storage/recordChanges';
import { TimingDraft } from '../timing/timingDraft';
import { eventOf } from './backendContext';

export const groupResolvers: Resolvers = {
  Query: {
    getGroupsList: (_root, { event_token }, context) => [...eventOf(context, event_token).groups.values()],
  },
  Mutation: {
    newGroup: async (_root, { event_token, group }, context) => {
      const store = eventOf(context, event_token);
      const { label } = group;
      if (!label) throw new Refusal('A group needs a label.');
      const existing = labelLike(store.groups, label);
      if (existing) throw new Refusal('The group "{{name}}" already exists.', existing);
      const draft = new TimingDraft(store);
      draft.putGroup({ time_difference: 0, ranking_exclusions: [], ...group, label });
      const groups = new Map(store.groups).set(label, { ...group, label });
      for (const member of withCorrectedSpelling(store, groups)) draft.putParticipant(member);
      await context.backend.timing.saveSettings(draft);
      announceConfiguration(context.backend, store, { fields: ['groups', 'participants'] });
      return 'SUCCESS';
    },
    saveGroup: async (_root, { event_token, group_label, group }, context) => {
      const store = eventOf(context, event_token);
      const old = store.groups.get(group_label);
      if (!old) throw new Refusal('The group "{{name}}" does not exist.', group_label);
      const next = { ...withFields(old, group), label: group_label };
      if (isSameValue(old, next)) return 'SUCCESS';
      const draft = new TimingDraft(store);
      draft.putGroup(next);
      await context.backend.timing.saveSettings(draft);
      announceConfiguration(context.backend, store, { fields: ['groups'] });
      return 'SUCCESS';
    },
    deleteGroups: (_root, { event_token, group_labels }, context) => {
      const store = eventOf(context, event_token);
      const labels = new Set(group_labels);
      for (const participant of store.participants.values()) {
        if (getParticipantGroupIds(participant).some((label) => labels.has(label))) {
          throw new Refusal('GroupMembershipsMustBeRemovedBeforeDeletion');
        }
      }
      const segments = [...store.segments.values()]
        .filter(({ race_order_override_group_ids }) =>
          race_order_override_group_ids?.some((label) => labels.has(label)),
        )
        .map((segment) => ({
          ...segment,
          race_order_override_group_ids: segment.race_order_override_group_ids?.filter(
            (label) => !labels.has(label),
          ),
        }));
      const groups = [...labels].filter((label) => label !== null);
      store.save({ put: { segments }, remove: { groups } });
      const fields = segments.length > 0 ? ['groups', 'segments'] : ['groups'];
      announceConfiguration(context.backend, store, { fields });
      return 'SUCCESS';
    },
  },
};
