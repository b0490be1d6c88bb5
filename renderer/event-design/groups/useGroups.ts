/*
 * Reads the groups of an event and connects them to the shared row editing. The answer becomes
 * rows with stable ids, `useEditableRows` handles the edits on top of them, and its callbacks send
 * the matching mutation.
 */
import { useMutation, useQuery } from '@apollo/client/react';
import { useMemo } from 'react';
import {
  DeleteGroupsDocument,
  GetGroupsListDocument,
  NewGroupDocument,
  SaveGroupDocument,
} from '../../data/generated/graphql';
import { isSaved, succeeds } from '../../data/mutationResults';
import { showInfoToast } from '../../ui/toasts/toasts';
import { useEditableRows } from '../editable-grid/useEditableRows';
import { normalizeGroupRow, toGroupInput, type GroupRow } from './groupsModel';

/**
 * Creating and deleting change which groups exist, so the list is read again after both.
 */
const refetch = { refetchQueries: [GetGroupsListDocument] };

export function useGroups(event_token: string, tabId: string) {
  // The first read also asks the server. Later reads prefer the cache, so a cache update does not
  // cause another request.
  const read = useQuery(GetGroupsListDocument, {
    variables: { event_token },
    fetchPolicy: 'cache-and-network',
    nextFetchPolicy: 'cache-first',
  });
  const [sendNew] = useMutation(NewGroupDocument, refetch);
  const [sendSave] = useMutation(SaveGroupDocument);
  const [sendDelete] = useMutation(DeleteGroupsDocument, refetch);

  const list = read.data?.getGroupsList;
  // Null entries are skipped. The memo keeps the same array until the answer changes, so the rows
  // do not look new on each render.
  const stored = useMemo(
    () =>
      (list ?? []).flatMap((group): GroupRow[] =>
        group ? [{ ...group, __stableId: `label_${group.label}` }] : [],
      ),
    [list],
  );
  const editing = useEditableRows<GroupRow>({
    tabId,
    stored,
    keyField: 'label',
    wholeNumbers: ['time_difference'],
    normalize: normalizeGroupRow,
    onKeyInUse: (newLabel) =>
      showInfoToast('Label {{newLabel}} is already in use. Please use a unique label', { newLabel }),
    // `toGroupInput` omits the label, so it is added here.
    create: (row, label) =>
      succeeds(sendNew({ variables: { event_token, group: { label, ...toGroupInput(row) } } }), 'newGroup'),
    // `group_label` says which group to change. The input itself has no label, so a save cannot
    // rename a group.
    save: (row, group_label) =>
      succeeds(
        sendSave({ variables: { event_token, group_label, group: toGroupInput(row) } }),
        'saveGroup',
        isSaved,
      ),
    remove: (group_labels) =>
      succeeds(sendDelete({ variables: { event_token, group_labels } }), 'deleteGroups'),
  });
  return { stored, editing, read };
}
