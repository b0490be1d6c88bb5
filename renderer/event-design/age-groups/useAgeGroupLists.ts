/*
 * Supplies the predefined and company age group lists together with the actions that save or
 * delete a company list. Company lists come from a query that both mutations refetch, so the
 * dialogs show a change without updating any state themselves. Predefined lists come from the
 * application configuration, and the hook asks for a refetch of their query when it mounts.
 */
import { useApolloClient, useMutation, useQuery } from '@apollo/client/react';
import { useEffect } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import {
  DeleteCompanyAgeGroupsGroupDocument,
  GetCloudAgeGroupsGroupsListDocument,
  GetCompanyAgeGroupsGroupsListDocument,
  NewCompanyAgeGroupsGroupDocument,
} from '../../data/generated/graphql';
import { succeeds } from '../../data/mutationResults';
import type { AgeGroup } from '../../domain/generated/records';
import { showSuccessToast } from '../../ui/toasts/toasts';
import { randomCode } from '../editable-grid/useEditableRows';
import { stripAgeGroupDisplayFields } from './ageGroupsModel';

const refetch = { refetchQueries: [GetCompanyAgeGroupsGroupsListDocument] };

/** Loads the predefined lists of each country and the lists that the company has saved. */
export function useAgeGroupLists(company_api_token: string) {
  const client = useApolloClient();
  const { cloudAgeGroups } = useAppConfiguration();
  // Shows the cached lists at once and still asks the server for newer ones.
  const { data } = useQuery(GetCompanyAgeGroupsGroupsListDocument, {
    variables: { company_api_token },
    fetchPolicy: 'cache-and-network',
  });
  const [sendNew, { loading: isSaving }] = useMutation(NewCompanyAgeGroupsGroupDocument, refetch);
  const [sendDelete, { loading: isDeleting }] = useMutation(DeleteCompanyAgeGroupsGroupDocument, refetch);

  // The cloud may have been unreachable when the application started.
  useEffect(() => {
    // The empty catch keeps a failed refetch from becoming an unhandled rejection. The hook then
    // carries on with what the configuration holds.
    client.refetchQueries({ include: [GetCloudAgeGroupsGroupsListDocument] }).catch(() => {});
  }, [client]);

  // Resolves to false when the request does not succeed, which the save dialog uses to stay open.
  // Setting races to undefined is enough to leave them out, because JSON drops undefined
  // properties.
  async function save(group_label: string, ageGroups: readonly AgeGroup[]): Promise<boolean> {
    // Other events can use the list too, but a race belongs to one event.
    const age_groups = ageGroups.map((group) => ({ ...stripAgeGroupDisplayFields(group), races: undefined }));
    // Each save gets a new random group_code, whereas removal goes by group_label.
    const variables = {
      company_api_token,
      age_groups_group: { group_code: randomCode(), group_label, age_groups },
    };
    const isDone = await succeeds(sendNew({ variables }), 'newCompanyAgeGroupsGroup');
    if (isDone) showSuccessToast('Company age group list saved');
    return isDone;
  }

  async function remove(group_label: string): Promise<void> {
    const request = sendDelete({ variables: { company_api_token, group_label } });
    if (await succeeds(request, 'deleteCompanyAgeGroupsGroup')) showSuccessToast('Age group list deleted');
  }

  // Null entries are filtered out, and both arrays are empty until data arrives, so callers can
  // map over them without checks.
  return {
    countries: cloudAgeGroups?.filter((country) => country !== null) ?? [],
    companyLists: data?.getCompanyAgeGroupsGroupsList?.filter((list) => list !== null) ?? [],
    isSaving,
    isDeleting,
    save,
    remove,
  };
}

export type AgeGroupLists = ReturnType<typeof useAgeGroupLists>;
