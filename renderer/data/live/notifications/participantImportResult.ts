import { parseJsonObject } from '../../mutationResults';

const SUMMARY_LISTS = ['imported_new', 'updated', 'duplicated', 'not_imported'] as const;

export type ImportedRow = string | { bib?: string | null; chip?: string | null; reason?: string };

export type ParticipantImportSummary = Record<(typeof SUMMARY_LISTS)[number], ImportedRow[]>;

/** "accepted" means that the import continues in the cloud. The notifications socket reports its end. */
type ParticipantImportResult =
  { status: 'accepted' } | { status: 'completed'; summary: ParticipantImportSummary };

/** The response is a string or an object. Throws if the import failed. */
export function parseParticipantImportResult(response: unknown): ParticipantImportResult {
  if (response === 'SUCCESS') return { status: 'accepted' };
  const result = parseJsonObject<Record<string, unknown>>(response);
  if (result?.description === 'ERROR') {
    const { details } = result;
    throw new Error(typeof details === 'string' && details ? details : 'Failed to import participants');
  }
  if (result && SUMMARY_LISTS.every((name) => Array.isArray(result[name]))) {
    const lists = SUMMARY_LISTS.map((name) => [name, [...(result[name] as ImportedRow[])]]);
    return { status: 'completed', summary: Object.fromEntries(lists) as ParticipantImportSummary };
  }
  if (result?.description === 'SUCCESS') return { status: 'accepted' };
  throw new Error('Invalid participant import response');
}
