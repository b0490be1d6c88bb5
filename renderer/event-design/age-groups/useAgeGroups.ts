/*
 * Connects the age groups of one event to the editable grid. The queried list becomes rows,
 * useEditableRows manages their editing and calls back to create, save or remove groups, and the
 * resulting rows receive calculated birth dates. An age still being typed is laid over these rows
 * separately, so the dates follow the typing while the editing state stays as it is. Loading a
 * whole list takes its own path through replaceAfter.
 */
import { useMutation, useQuery } from '@apollo/client/react';
import { useCallback, useMemo, useState } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import {
  DeleteAgeGroupsDocument,
  GetAgeGroupsListDocument,
  NewAgeGroupDocument,
  NewAgeGroupsFromListDocument,
  SaveAgeGroupDocument,
} from '../../data/generated/graphql';
import { isSaved, succeeds } from '../../data/mutationResults';
import type { AgeGroup } from '../../domain/generated/records';
import { showInfoToast, showSuccessToast } from '../../ui/toasts/toasts';
import { useEditableRows } from '../editable-grid/useEditableRows';
import {
  normalizeAgeGroupRow,
  parseWholeNumber,
  stripAgeGroupDisplayFields,
  toAgeGroupRows,
  withBirthDateBounds,
  type AgeGroupRow,
} from './ageGroupsModel';

/** An age that the operator is typing. The birth dates and the chart already use it. */
interface TypedAge {
  /**
   * Compared with __stableId, not with the code.
   */
  rowId: string;
  field: string;
  /**
   * Null when the input is empty or not a number.
   */
  age: number | null;
}

const refetch = { refetchQueries: [GetAgeGroupsListDocument] };
/**
 * Puts the two birth date fields back as null for creating and saving. Loading a list sends the
 * stripped groups without them.
 */
const toInput = (row: AgeGroup) => ({ ...stripAgeGroupDisplayFields(row), min_dob: null, max_dob: null });
/**
 * The list mutation reports success with zero, as a number or as text, so it needs its own check.
 */
const isLoaded = (answer: unknown) => answer === 0 || answer === '0';

export function useAgeGroups(event_token: string, tabId: string) {
  const { eventConfig } = useAppConfiguration();
  const { season_date, start_date } = eventConfig ?? {};
  // Keeps the same object until one of the dates changes. A new object on each render would make
  // the memos below recalculate every time.
  const dates = useMemo(() => ({ season_date, start_date }), [season_date, start_date]);
  // The first read also asks the server. Later reads use the cache, which the refetching mutations
  // renew.
  const read = useQuery(GetAgeGroupsListDocument, {
    variables: { event_token },
    fetchPolicy: 'cache-and-network',
    nextFetchPolicy: 'cache-first',
  });
  const [sendNew] = useMutation(NewAgeGroupDocument, refetch);
  const [sendSave] = useMutation(SaveAgeGroupDocument);
  const [sendDelete] = useMutation(DeleteAgeGroupsDocument, refetch);
  const [sendList] = useMutation(NewAgeGroupsFromListDocument, refetch);
  const [typed, setTyped] = useState<TypedAge | null>(null);

  const list = read.data?.getAgeGroupsList;
  const stored = useMemo(() => toAgeGroupRows(list), [list]);
  const editing = useEditableRows<AgeGroupRow>({
    tabId,
    stored,
    keyField: 'code',
    wholeNumbers: ['min_age', 'max_age'],
    normalize: normalizeAgeGroupRow,
    onKeyInUse: (newCode) =>
      showInfoToast('Code {{newCode}} is already in use. Please use a unique code', { newCode }),
    create: (row) =>
      succeeds(sendNew({ variables: { event_token, age_group: toInput(row) } }), 'newAgeGroup'),
    // The separate age_group_code says which group to change. The code inside the input is
    // undefined and therefore left out of the JSON.
    save: (row, age_group_code) => {
      const age_group = { ...toInput(row), code: undefined };
      return succeeds(
        sendSave({ variables: { event_token, age_group_code, age_group } }),
        'saveAgeGroup',
        isSaved,
      );
    },
    remove: (age_group_codes) =>
      succeeds(sendDelete({ variables: { event_token, age_group_codes } }), 'deleteAgeGroups'),
  });

  // Calculated apart from the typed age, so a keystroke recalculates one row and not the whole
  // list.
  const rowsWithBounds = useMemo(
    () => editing.rows.map((row) => withBirthDateBounds(row, dates)),
    [editing.rows, dates],
  );
  // Typing 40 as a minimum age first gives 4 and then 40, and the row's dates are worked out for
  // each. The other rows keep their object identity.
  const rows = useMemo(
    () =>
      rowsWithBounds.map((row) =>
        row.__stableId === typed?.rowId
          ? withBirthDateBounds({ ...row, [typed.field]: typed.age }, dates)
          : row,
      ),
    [rowsWithBounds, typed, dates],
  );
  // Null ends the overlay, and the row shows its own age again. The empty dependency list keeps
  // the callback identical between renders.
  const typeAge = useCallback(
    (rowId: string, field: string, text: string | null) =>
      setTyped(text === null ? null : { rowId, field, age: parseWholeNumber(text) }),
    [],
  );

  // The mutation is sent once and its promise is awaited twice: replaceAfter receives it along
  // with the new rows, then its result decides on the toast.
  async function loadAgeGroupsList(ageGroups: readonly (AgeGroup | null)[]): Promise<void> {
    const loaded = toAgeGroupRows(ageGroups);
    const variables = { event_token, age_groups: loaded.map(stripAgeGroupDisplayFields) };
    const request = succeeds(sendList({ variables }), 'newAgeGroupsFromList', isLoaded);
    await editing.replaceAfter(request, loaded);
    if (await request) showSuccessToast('Age groups loaded');
  }

  return { read, stored, dates, editing, rows, typeAge, loadAgeGroupsList };
}

export type AgeGroups = ReturnType<typeof useAgeGroups>;
