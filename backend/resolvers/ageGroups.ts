import type { AgeGroupsGroup } from '../../renderer/domain/generated/records';
import { calculateAgeGroupBirthBounds } from '../../renderer/domain/rules/ageGroupRules';
import type { Resolvers } from '../generated/resolvers';
import { announceConfiguration, announceParticipants } from '../messages/announcements';
import { assignAgeGroups } from '../participants/ageGroupAssignment';
import { saveAgeGroups } from '../participants/participantRecord';
import { Refusal } from '../refusals';
import { withCorrectedSpelling, labelLike } from '../storage/eventSpelling';
import type { EventStore } from '../storage/eventStore';
import { isSameValue, withFields } from '../storage/recordChanges';
import type { StoredAgeGroup } from '../storage/records';
import { companyOf, eventOf, type BackendContext } from './backendContext';

const COMPANY_LISTS = 'age_groups_groups';

const CLOUD_LISTS = `query GetCloudAgeGroupsGroupsList($company_api_token: ID!) {
  getCloudAgeGroupsGroupsList(company_api_token: $company_api_token) {
    country_alpha2_code country_english_short_name
    age_groups_groups {
      group_code group_label
      age_groups { code label gender min_age max_age age_reference min_age_reference max_age_reference }
    }
  }
}`;

function announce(context: BackendContext, store: EventStore) {
  announceConfiguration(context.backend, store, { fields: ['age_groups'] });
}

/** Participants whose age group is spelled differently get the new spelling. */
function replaceAgeGroups(
  context: BackendContext,
  store: EventStore,
  ageGroups: ReadonlyMap<string, StoredAgeGroup>,
) {
  const participants = withCorrectedSpelling(store, store.groups, ageGroups);
  const codes = [...store.ageGroups.keys()];
  store.save({ remove: { ageGroups: codes }, put: { ageGroups: [...ageGroups.values()], participants } });
  announceConfiguration(context.backend, store, { fields: ['age_groups', 'participants'] });
}

export const ageGroupResolvers: Resolvers = {
  Query: {
    getAgeGroupsList: (_root, { event_token }, context) => {
      const store = eventOf(context, event_token);
      return [...store.ageGroups.values()].map((ageGroup) => ({
        ...ageGroup,
        ...calculateAgeGroupBirthBounds(ageGroup, store.event),
      }));
    },
    getCompanyAgeGroupsGroupsList: (_root, { company_api_token }, context) =>
      context.backend.database.companyRecords<AgeGroupsGroup>(
        companyOf(context, company_api_token),
        COMPANY_LISTS,
      ),
    getCloudAgeGroupsGroupsList: (_root, { company_api_token }, context) =>
      context.backend.cloud.request(
        CLOUD_LISTS,
        { company_api_token: companyOf(context, company_api_token) },
        { idToken: context.caller.idToken },
      ),
  },
  Mutation: {
    newAgeGroup: (_root, { event_token, age_group }, context) => {
      const store = eventOf(context, event_token);
      const { code } = age_group;
      if (!code) throw new Refusal('An age group needs a code.');
      const existing = labelLike(store.ageGroups, code);
      if (existing) throw new Refusal('The age group "{{name}}" already exists.', existing);
      replaceAgeGroups(context, store, new Map(store.ageGroups).set(code, { ...age_group, code }));
      return 'SUCCESS';
    },
    saveAgeGroup: (_root, { event_token, age_group_code, age_group }, context) => {
      const store = eventOf(context, event_token);
      const old = store.ageGroups.get(age_group_code);
      if (!old) throw new Refusal('The age group "{{name}}" does not exist.', age_group_code);
      const next = { ...withFields(old, age_group), code: age_group_code };
      if (isSameValue(old, next)) return 'SUCCESS';
      store.save({ put: { ageGroups: [next] } });
      announce(context, store);
      return 'SUCCESS';
    },
    deleteAgeGroups: (_root, { event_token, age_group_codes }, context) => {
      const store = eventOf(context, event_token);
      const codes = age_group_codes?.filter((code) => code !== null) ?? [...store.ageGroups.keys()];
      store.save({ remove: { ageGroups: codes } });
      announce(context, store);
      return 'SUCCESS';
    },
    newAgeGroupsFromList: (_root, { event_token, age_groups }, context) => {
      const store = eventOf(context, event_token);
      const ageGroups = new Map<string, StoredAgeGroup>();
      for (const ageGroup of age_groups ?? []) {
        const code = ageGroup?.code;
        if (!code) throw new Refusal('Every age group needs a code.');
        if (labelLike(ageGroups, code))
          throw new Refusal('The age group "{{name}}" is in the list twice.', code);
        ageGroups.set(code, { ...ageGroup, code });
      }
      replaceAgeGroups(context, store, ageGroups);
      return 0;
    },
    newCompanyAgeGroupsGroup: (_root, { company_api_token, age_groups_group }, context) => {
      const company = companyOf(context, company_api_token);
      const { group_label } = age_groups_group;
      if (!group_label?.trim()) throw new Refusal('A name for the age group list is required');
      const { database } = context.backend;
      const lists = database.companyRecords<AgeGroupsGroup>(company, COMPANY_LISTS);
      if (lists.some((list) => list.group_label === group_label)) {
        throw new Refusal('The age group list "{{name}}" already exists.', group_label);
      }
      database.putCompanyRecord(company, COMPANY_LISTS, group_label, age_groups_group);
      return 'SUCCESS';
    },
    deleteCompanyAgeGroupsGroup: (_root, { company_api_token, group_label }, context) => {
      const company = companyOf(context, company_api_token);
      context.backend.database.removeCompanyRecord(company, COMPANY_LISTS, group_label);
      return 'SUCCESS';
    },
    applyAgeGroupsToParticipants: async (_root, { event_token }, context) => {
      const store = eventOf(context, event_token);
      const { changed, report } = await assignAgeGroups(
        [...store.participants.values()],
        [...store.ageGroups.values()],
        store.event,
      );
      await saveAgeGroups(store, changed);
      announceParticipants(context.backend, store);
      return JSON.stringify(report);
    },
  },
};
