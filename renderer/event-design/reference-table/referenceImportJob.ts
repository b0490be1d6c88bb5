/*
 * Imports a large reference table through a background job in the cloud. The steps must run in
 * this order: request an upload address, upload the rows as JSON, commit the job, then poll its
 * status until it ends. The job id and object key from the first step tie the later ones together.
 * Before each step the caller is given a text to display, and the code waits for that callback
 * before it goes on.
 */
import type { ApolloClient } from '@apollo/client';
import { t } from 'i18next';
import {
  CommitChipBibReferenceImportDocument,
  GetChipBibReferenceImportStatusDocument,
  RequestChipBibReferenceImportUploadDocument,
} from '../../data/generated/graphql';
import type { ChipBibReferenceImportJob } from '../../domain/generated/records';
import { APPLY_FAILED, type ReferenceBusyStep, type ReferenceRow } from './referenceTableModel';

/** In a web browser, larger tables are imported by a background job, because a single request could time out. */
export const REFERENCE_IMPORT_JOB_MIN_ROWS = 1000;
const REFERENCE_IMPORT_POLL_INTERVAL_MS = 1500;
/**
 * This is 15 minutes, counted from the answer to the commit. With 1.5 seconds between polls that
 * allows about 600 status requests at most.
 */
const REFERENCE_IMPORT_TIMEOUT_MS = 900_000;
const JSON_TYPE = 'application/json';

interface ReferenceImport {
  client: ApolloClient;
  event_token: string;
  operation: 'UPSERT' | 'REPLACE';
  references: ReferenceRow[];
  showReferenceBusyStep: (step: ReferenceBusyStep) => Promise<void>;
}

type Job = ChipBibReferenceImportJob | null | undefined;

export const rowsDetail = (count: number) => t('{{count}} reference row(s)', { count });

/** Waits until the cloud has imported the rows. If the import fails, throws an error with the reason. */
export async function runReferenceImportJob(request: ReferenceImport): Promise<ChipBibReferenceImportJob> {
  const { client, event_token, showReferenceBusyStep } = request;
  // The rows must be uploaded before the commit, since the commit only names the uploaded object
  // and does not carry the rows.
  const { job_id, object_key } = await upload(request);
  await showReferenceBusyStep({ label: t('Queuing reference table import') });
  const { data } = await client.mutate({
    mutation: CommitChipBibReferenceImportDocument,
    variables: { event_token, job_id, object_key },
  });
  const job = await waitForEnd(request, job_id, data?.commitChipBibReferenceImport);
  // The most specific reason comes first: the message of the first error, then the general error
  // of the job, then a fixed text. Using || also skips blank messages.
  if (job.status === 'ERROR') throw new Error(job.errors?.[0]?.message || job.error || APPLY_FAILED);
  return job;
}

async function upload({
  client,
  event_token,
  operation,
  references,
  showReferenceBusyStep,
}: ReferenceImport) {
  const detail = rowsDetail(references.length);
  await showReferenceBusyStep({ label: t('Preparing reference table import'), detail });
  const { data } = await client.mutate({
    mutation: RequestChipBibReferenceImportUploadDocument,
    variables: { event_token, operation, content_type: JSON_TYPE },
  });
  const { job_id, upload_url, object_key, content_type } = data?.requestChipBibReferenceImportUpload ?? {};
  // All three values are needed later, so a partial answer stops the import before anything is
  // uploaded.
  if (!job_id || !upload_url || !object_key) throw new Error('Unable to prepare the reference table import');

  await showReferenceBusyStep({ label: t('Uploading reference table'), detail });
  const { ok, status } = await fetch(upload_url, {
    method: 'PUT',
    headers: { 'Content-Type': content_type || JSON_TYPE },
    body: JSON.stringify({ schema_version: 1, event_token, job_id, operation, references }),
  });
  // fetch rejects only when no response arrives. An HTTP error such as 403 has to be detected
  // here, or a job without data would be committed.
  if (!ok) throw new Error(t('Reference table upload failed ({{status}})', { status }));
  return { job_id, object_key };
}

async function waitForEnd(
  { client, event_token, references, showReferenceBusyStep }: ReferenceImport,
  job_id: string,
  committed: Job,
) {
  const deadline = Date.now() + REFERENCE_IMPORT_TIMEOUT_MS;
  let job = committed;
  let pollFailure: Error | null = null;
  // A job that the commit already reports as finished is returned without polling. A missing job
  // counts as unfinished and is polled too.
  while (job?.status !== 'READY' && job?.status !== 'ERROR') {
    // The deadline is checked before each wait, so the last request may end slightly after it. If
    // the latest poll failed, its error is thrown, as it explains more than a plain timeout.
    if (Date.now() >= deadline)
      throw pollFailure ?? new Error('Timed out waiting for the reference table import');
    await showReferenceBusyStep(waitingStep(job, references.length));
    await new Promise((resolve) => setTimeout(resolve, REFERENCE_IMPORT_POLL_INTERVAL_MS));
    try {
      const { data } = await client.query({
        query: GetChipBibReferenceImportStatusDocument,
        variables: { event_token, job_id },
        fetchPolicy: 'no-cache',
      });
      job = data?.getChipBibReferenceImportStatus;
      // A successful poll clears earlier failures, so a short connection loss does not affect the
      // final error.
      pollFailure = null;
    } catch (error) {
      // A failed poll does not end the wait, because the job runs in the cloud regardless. The
      // last known job is kept for the progress text.
      pollFailure = error as Error;
    }
  }
  return job;
}

function waitingStep(job: Job, sentRows: number): ReferenceBusyStep {
  const total = job?.total_rows ?? 0;
  // Progress is shown only when the total is known: 400 written of 2000 gives both numbers, while
  // a total of 0 falls back to the number of rows sent. Missing or negative counts become 0.
  const written = Math.max(0, job?.written_rows ?? 0);
  return {
    label: t(
      job?.status === 'PROCESSING' ? 'Importing reference table' : 'Waiting to import reference table',
    ),
    detail:
      total > 0 ? t('{{written}} of {{total}} reference row(s)', { written, total }) : rowsDetail(sentRows),
  };
}
