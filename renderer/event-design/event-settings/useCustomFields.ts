/*
 * Loads the custom field labels of an event and offers adding and removing them, together with the
 * text being typed for a new one. Successful changes show a toast, and the list is fetched again
 * after a mutation instead of being edited locally.
 */
import { useMutation, useQuery } from '@apollo/client/react';
import { useState } from 'react';
import {
  DeleteCustomFieldDocument,
  GetCustomFieldsListDocument,
  NewCustomFieldDocument,
} from '../../data/generated/graphql';
import { succeeds } from '../../data/mutationResults';
import { showSuccessToast } from '../../ui/toasts/toasts';

const refetch = { refetchQueries: [GetCustomFieldsListDocument] };

/** Each change is sent immediately. */
export function useCustomFields(event_token: string) {
  const { data } = useQuery(GetCustomFieldsListDocument, {
    variables: { event_token },
    fetchPolicy: 'cache-and-network',
  });
  const [sendNew, { loading: isAdding }] = useMutation(NewCustomFieldDocument, refetch);
  const [sendDelete, { loading: isRemoving }] = useMutation(DeleteCustomFieldDocument, refetch);
  const [typed, setTyped] = useState('');

  async function add(): Promise<void> {
    const field_name = typed.trim();
    // A blank name or a second call during a running request is ignored.
    if (!field_name || isAdding) return;
    if (!(await succeeds(sendNew({ variables: { event_token, field_name } }), 'newCustomField'))) return;
    showSuccessToast('Custom field added');
    // The box is cleared only if it still holds the submitted text, so anything typed during the
    // request is kept. A failed request returns earlier and leaves the text in place.
    setTyped((present) => (present === typed ? '' : present));
  }

  async function remove(field_name: string): Promise<void> {
    const request = sendDelete({ variables: { event_token, field_name } });
    if (await succeeds(request, 'deleteCustomField')) showSuccessToast('Custom field removed');
  }

  // Until data arrives the list is empty, and null entries are dropped.
  const labels = data?.getCustomFieldsList?.filter((label) => label !== null) ?? [];
  return { labels, typed, setTyped, isAdding, isRemoving, add, remove };
}
