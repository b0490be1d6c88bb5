import { pageLocale } from '../../domain/formats/pageLocale';
import type { ChipBibReferencePreview } from '../../domain/generated/records';
import { LIST_SEPARATORS, normalizeMatchKey, readFileTable } from '../../ui/files/fileTable';
import type { FileProblem } from '../../ui/files/fileText';

const CHIP_COLUMN_ALIASES = ['chip', 'epc', 'tag'];
const BIB_COLUMN_ALIASES = ['bib', 'number', 'dorsal'];
/** Spreadsheets separate columns with tabs when they save a table as text. */
const SEPARATORS = ['\t', ...LIST_SEPARATORS];

export const REFERENCE_PAGE_SIZES = [100, 250, 500];
export const APPLY_FAILED = 'Unable to apply reference table changes';

export interface ReferenceRow {
  /** Set only for a stored row. */
  id?: string;
  chip_code: string;
  bib: string;
}

export const EMPTY_REFERENCE_ROW: ReferenceRow = { chip_code: '', bib: '' };

export interface ReferenceCsvPreview {
  fileName: string;
  chipHeader: string | null;
  bibHeader: string | null;
  rows: ReferenceRow[];
  errors: FileProblem[];
}

export interface ReferenceBusyStep {
  label: string;
  detail?: string;
}

function findAliasedColumn(headers: readonly string[], aliases: readonly string[]): string | null {
  return headers.find((header) => aliases.some((alias) => normalizeMatchKey(header).includes(alias))) ?? null;
}

export async function readReferenceCsv(file: File): Promise<ReferenceCsvPreview> {
  const { columns, rows, problems } = await readFileTable([file], true, SEPARATORS);
  const chipHeader = findAliasedColumn(columns, CHIP_COLUMN_ALIASES);
  // A header such as "Chip Number" matches both columns. If it were used for both, the chips would replace the bibs.
  const others = columns.filter((column) => column !== chipHeader);
  const bibHeader = findAliasedColumn(others, BIB_COLUMN_ALIASES);

  const errors = [...problems];
  if (!chipHeader) errors.push({ text: 'Unable to auto-detect a chip/EPC column in the uploaded CSV' });
  if (!bibHeader) errors.push({ text: 'Unable to auto-detect a bib number column in the uploaded CSV' });
  const preview = { fileName: file.name, chipHeader, bibHeader, errors };
  if (!chipHeader || !bibHeader) return { ...preview, rows: [] };

  const [chipAt, bibAt] = [columns.indexOf(chipHeader), columns.indexOf(bibHeader)];
  const references = rows.map((row) => ({ chip_code: row[chipAt] ?? '', bib: row[bibAt] ?? '' }));
  return { ...preview, rows: references.filter(({ chip_code, bib }) => chip_code.trim() || bib.trim()) };
}

export function newRowMessages({ chip_code, bib }: ReferenceRow): ReferenceRow {
  return {
    chip_code: chip_code.trim() ? '' : 'Chip code is required.',
    bib: bib.trim() ? '' : 'Bib number is required.',
  };
}

export function referenceApplyErrorMessage(preview: ChipBibReferencePreview | null | undefined): string {
  return (preview?.errors?.length ? preview.errors[0]?.message : preview?.warnings?.[0]) || APPLY_FAILED;
}

export function formatReferenceTimestamp(value: string | null | undefined): string {
  if (!value) return '—';
  const date = new Date(value);
  return Number.isNaN(date.getTime()) ? value : date.toLocaleString(pageLocale());
}

export function emptyTableText(isLoaded: boolean, isFiltered: boolean): string {
  if (!isLoaded) return 'No reference table loaded yet';
  return isFiltered ? 'No rows match the current filter' : 'No reference rows available';
}
