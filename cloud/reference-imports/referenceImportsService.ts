/*
 * Runs each import through three steps that share one in-memory job: requestUpload creates it and
 * returns a one-time URL, upload stores the document that is sent there, and commit hands the
 * document to the backend. Commit does not wait for the backend, so the caller polls
 * getChipBibReferenceImportStatus, which reads the same state object that run and its follow-up
 * steps change. Jobs do not survive a restart of the process.
 */
import { GraphQLError } from 'graphql';
import { randomBytes, randomUUID } from 'node:crypto';
import type {
  ChipBibReferenceImportJob,
  ChipBibReferenceMutationResult,
} from '../../renderer/domain/generated/records';
import type { Cloud, CloudService } from '../cloudService';
import { companyOf, type CloudContext, type OfEvent } from '../accounts/cloudContext';
import { LARGE_BODY, readBody, type Route } from '../server/http';

const UPLOAD_LIFETIME_MS = 15 * 60_000;
/** Longer than a page waits for a job. */
const JOB_LIFETIME_MS = 2 * UPLOAD_LIFETIME_MS;
const MAX_JOBS = 20;

const APPLY = `mutation ApplyChipBibReferenceMutation(
  $event_token: ID!, $operation: ChipBibReferenceMutationOperation!, $references: [ChipBibReferenceInput]
) {
  applyChipBibReferenceMutation(
    event_token: $event_token, operation: $operation, references: $references, reprocess_affected_passings: false
  ) {
    success
    preview {
      total_rows valid_rows reference_count_before reference_count_after
      errors { code row_index chip_code bib message }
    }
  }
}`;

type OfJob = OfEvent & { job_id: string };

interface Job {
  company: string;
  createdAt: number;
  /** The last part of the upload URL. Null after the upload. */
  uploadKey: string | null;
  /**
   * Null before the upload and again after the commit, so a large text is not kept for the rest of
   * the job's life.
   */
  document: string | null;
  /**
   * The reply to clients. It is changed in place, never replaced, because run and the status query
   * hold the same object.
   */
  state: ChipBibReferenceImportJob & OfJob;
}

/**
 * Imports large chip-to-bib tables for the web app. The page uploads a table, and then the backend applies it as a job.
 */
export function createReferenceImportsService({ backend, settings }: Cloud): CloudService {
  const jobs = new Map<string, Job>();

  // An unknown job, another company's job and a job of another event all give the same error, so
  // the reply does not reveal which ids exist.
  function jobOf({ event_token, job_id }: OfJob, context: CloudContext): Job {
    const company = companyOf(context);
    const job = jobs.get(job_id);
    if (job?.company === company && job.state.event_token === event_token) return job;
    throw new GraphQLError('The import was not found.');
  }

  async function requestUpload(_root: unknown, args: OfEvent & { operation: string }, context: CloudContext) {
    const { event_token, operation } = args;
    // Awaited first, so a rejected request does not push out an older job.
    await backend.requireOwnEvent(event_token, context);
    const createdAt = Date.now();
    // Jobs are removed only here, when a new one is requested. A Map iterates in insertion order,
    // so the oldest go first: with 20 jobs the first is deleted, the size drops to 19, and the
    // others go only if they are older than 30 minutes. One place is then free for the new job.
    for (const [id, job] of jobs) {
      if (jobs.size >= MAX_JOBS || createdAt - job.createdAt > JOB_LIFETIME_MS) jobs.delete(id);
    }
    const job_id = randomUUID();
    const uploadKey = randomBytes(24).toString('hex');
    const state = {
      job_id,
      event_token,
      operation,
      object_key: `${job_id}.json`,
      status: 'AWAITING_UPLOAD',
      created_at: new Date(createdAt).toISOString(),
    };
    jobs.set(job_id, { company: companyOf(context), createdAt, uploadKey, document: null, state });
    // The upload URL is added to this reply alone. It stays out of the state, so status queries do
    // not repeat the key.
    return {
      ...state,
      upload_url: `${settings.cloudUrl}/uploads/${uploadKey}`,
      expires_at: new Date(createdAt + UPLOAD_LIFETIME_MS).toISOString(),
      content_type: 'application/json',
    };
  }

  const upload: Route = async ({ request, response, rest }) => {
    // A used key is null and can never equal the path text, so a second upload to the same URL
    // gets 403.
    const job = [...jobs.values()].find(({ uploadKey }) => uploadKey === rest);
    if (!job || Date.now() - job.createdAt > UPLOAD_LIFETIME_MS) return void response.writeHead(403).end();
    // Cleared before the await, so that a parallel request cannot use the key while the body is
    // still arriving. If reading fails, the document stays null, commit refuses the job, and a new
    // upload has to be requested.
    job.uploadKey = null;
    job.document = await readBody(request, LARGE_BODY);
    response.writeHead(200).end();
  };

  /** Committing the same job again does not restart it. */
  function commit(_root: unknown, args: OfJob & { object_key: string }, context: CloudContext) {
    const job = jobOf(args, context);
    const { document, state } = job;
    if (state.started_at) return state;
    if (document === null || args.object_key !== state.object_key) {
      throw new GraphQLError('The reference table was not uploaded.');
    }
    job.document = null;
    // Set before run starts and without an await in between, so a repeated commit sees started_at
    // and returns early.
    Object.assign(state, { status: 'PROCESSING', started_at: new Date().toISOString() });
    // Not awaited. Since run is async, even an unreadable document becomes a rejection here, which
    // ends as status ERROR with its message. The completion time is set for success and failure
    // alike.
    void run(state, document, context)
      .catch((error: Error) => ({ status: 'ERROR', error: error.message }))
      .then((outcome) => Object.assign(state, outcome, { completed_at: new Date().toISOString() }));
    return state;
  }

  async function run(state: Job['state'], document: string, context: CloudContext) {
    const { event_token, operation } = state;
    const references = referencesIn(document, state);
    // Gives status queries a count while the backend works. A total_rows in the preview replaces
    // it later.
    state.total_rows = references.length;
    const variables = { event_token, operation, references };
    const { success, preview } = await backend.ask<ChipBibReferenceMutationResult>(APPLY, variables, context);
    return {
      ...preview,
      status: success ? 'READY' : 'ERROR',
      written_rows: success ? preview?.valid_rows : 0,
    };
  }

  return {
    routes: { 'PUT /uploads/*': upload },
    resolvers: {
      Query: { getChipBibReferenceImportStatus: (_root, args: OfJob, context) => jobOf(args, context).state },
      Mutation: { requestChipBibReferenceImportUpload: requestUpload, commitChipBibReferenceImport: commit },
    },
  };
}

/** The backend checks the rows. A document without rows is refused here, because it would clear the table. */
function referencesIn(document: string, job: Job['state']): unknown[] {
  try {
    const uploaded = JSON.parse(document) as Record<string, unknown>;
    // The document repeats the identity of its job, so a file made for another event, job or
    // operation is refused even if it reaches this URL.
    const isOfJob = (['event_token', 'job_id', 'operation'] as const).every(
      (name) => uploaded[name] === job[name],
    );
    const { schema_version, references } = uploaded;
    if (schema_version === 1 && isOfJob && Array.isArray(references) && references.length > 0)
      return references;
  } catch {
    // Reported below, like every other invalid document.
  }
  throw new Error('The uploaded reference table cannot be read.');
}
