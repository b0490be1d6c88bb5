import { useApolloClient } from '@apollo/client/react';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { EventConfig } from '../../data/AppConfigurationProvider';
import {
  ApplyChipBibReferenceMutationDocument,
  GetChipBibReferencesByBibDocument,
  GetChipBibReferenceSummaryDocument,
  GetChipBibReferenceTablePageDocument,
  GetChipBibReferenceWarningsDocument,
  GetEventConfigurationDocument,
} from '../../data/generated/graphql';
import { isDesktopApp } from '../../data/runMode';
import { useSaveEventConfiguration } from '../../data/useSaveEventConfiguration';
import type { ChipBibReferencePreview } from '../../domain/generated/records';
import { showErrorToast, showInfoToast, showSuccessToast } from '../../ui/toasts/toasts';
import { REFERENCE_IMPORT_JOB_MIN_ROWS, rowsDetail, runReferenceImportJob } from './referenceImportJob';
import {
  APPLY_FAILED,
  EMPTY_REFERENCE_ROW,
  newRowMessages,
  readReferenceCsv,
  referenceApplyErrorMessage,
  type ReferenceBusyStep,
  type ReferenceCsvPreview,
  type ReferenceRow,
} from './referenceTableModel';

const REFERENCE_VIEWS = [
  GetChipBibReferenceTablePageDocument,
  GetChipBibReferenceSummaryDocument,
  GetChipBibReferencesByBibDocument,
  GetEventConfigurationDocument,
];
/** Maximum time to wait for the next frame. A hidden window renders no frames. */
const MAX_PAINT_MS = 100;

const EMPTY_FORM = {
  newRow: EMPTY_REFERENCE_ROW,
  messages: EMPTY_REFERENCE_ROW,
  edited: null as ReferenceRow | null,
  csv: null as ReferenceCsvPreview | null,
};

type Operation = 'UPSERT' | 'REPLACE' | 'DELETE';

export type ReferenceChanges = ReturnType<typeof useReferenceChanges>;

/** Applies one change at a time. If a change fails, the form keeps its values. */
export function useReferenceChanges(event_token: string, eventInfo: EventConfig) {
  const { t } = useTranslation();
  const client = useApolloClient();
  const { save } = useSaveEventConfiguration();
  const [form, setForm] = useState(EMPTY_FORM);
  const [busyStep, setBusyStep] = useState<ReferenceBusyStep | null>(null);
  const [lastPreview, setLastPreview] = useState<ChipBibReferencePreview | null>(null);
  const change = (fields: Partial<typeof form>) => setForm((before) => ({ ...before, ...fields }));

  function showReferenceBusyStep(step: ReferenceBusyStep): Promise<void> {
    setBusyStep(step);
    return new Promise((resolve) => {
      requestAnimationFrame(() => requestAnimationFrame(() => resolve()));
      setTimeout(resolve, MAX_PAINT_MS);
    });
  }

  function run(work: () => Promise<void>): void {
    if (busyStep) return;
    void work()
      .catch((error: unknown) => showErrorToast(error, APPLY_FAILED))
      .finally(() => setBusyStep(null));
  }

  async function afterChange(
    counts: Pick<ChipBibReferencePreview, 'reference_count_before' | 'reference_count_after'>,
  ) {
    const isFirstFilling = counts.reference_count_before === 0 && (counts.reference_count_after ?? 0) > 0;
    if (
      isFirstFilling &&
      !eventInfo.hide_chip_column &&
      (await save(event_token, { hide_chip_column: true }))
    ) {
      showInfoToast('Chip columns were hidden automatically for this event');
    }
    setForm(EMPTY_FORM);
    await Promise.allSettled([client.refetchQueries({ include: REFERENCE_VIEWS })]);
  }

  async function applyReferenceMutation(
    operation: Operation,
    references: ReferenceRow[],
    reference_ids: string[] = [],
  ) {
    const detail = references.length > 0 ? rowsDetail(references.length) : undefined;
    await showReferenceBusyStep({ label: t('Saving reference table'), detail });
    const result = await client
      .mutate({
        mutation: ApplyChipBibReferenceMutationDocument,
        variables: { event_token, operation, references, reference_ids, reprocess_affected_passings: false },
        fetchPolicy: 'no-cache',
      })
      .then(
        ({ data }) => data?.applyChipBibReferenceMutation,
        (error: unknown) => void showErrorToast(error),
      );
    setLastPreview(result?.preview ?? null);
    if (!result?.success) throw new Error(referenceApplyErrorMessage(result?.preview));

    const count = result.reprocessed_passings_count ?? 0;
    showSuccessToast(
      count > 0
        ? t('Reference table updated. Reprocessed {{count}} passing(s).', { count })
        : 'Reference table updated',
    );
    await afterChange(result.preview ?? {});
  }

  async function sendFile(operation: 'UPSERT' | 'REPLACE', references: ReferenceRow[]) {
    if (isDesktopApp || references.length < REFERENCE_IMPORT_JOB_MIN_ROWS) {
      return applyReferenceMutation(operation, references);
    }
    const job = await runReferenceImportJob({
      client,
      event_token,
      operation,
      references,
      showReferenceBusyStep,
    });
    showSuccessToast('Reference table updated');
    await afterChange(job);
  }

  async function readFile(file: File) {
    await showReferenceBusyStep({ label: t('Reading CSV'), detail: file.name });
    const csv = await readReferenceCsv(file);
    change({ csv });
    setLastPreview(null);
    const { data } = await client.query({
      query: GetChipBibReferenceWarningsDocument,
      variables: { event_token, references: csv.rows },
      fetchPolicy: 'no-cache',
    });
    setLastPreview({ warnings: data?.getChipBibReferenceWarnings });
  }

  return {
    ...form,
    busyStep,
    isBusy: busyStep !== null,
    lastPreview,
    type: (field: 'chip_code' | 'bib', text: string) =>
      change({ newRow: { ...form.newRow, [field]: text }, messages: { ...form.messages, [field]: '' } }),
    addRow: () => {
      const messages = newRowMessages(form.newRow);
      change({ messages });
      if (!messages.chip_code && !messages.bib) run(() => applyReferenceMutation('UPSERT', [form.newRow]));
    },
    edit: (edited: ReferenceRow | null) => change({ edited }),
    saveRow: (row: ReferenceRow) => run(() => applyReferenceMutation('UPSERT', [row])),
    deleteRow: (id: string) => run(() => applyReferenceMutation('DELETE', [], [id])),
    clearTable: () => run(() => applyReferenceMutation('REPLACE', [])),
    readFile: (file: File) => run(() => readFile(file)),
    sendFile: (operation: 'UPSERT' | 'REPLACE', rows: ReferenceRow[]) => run(() => sendFile(operation, rows)),
    discardFile: () => {
      change({ csv: null });
      setLastPreview(null);
    },
  };
}
