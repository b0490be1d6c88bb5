import i18next from 'i18next';
import { formatSignedHms } from '../../domain/formats/formatSignedHms';
import type { AnyColumn, GridRow } from '../columns/columnModel';
import type { ParticipantFields, ResultFields } from '../columns/columnRows';
import { formatGroupRanks, formatParticipantGroups } from '../columns/groupTexts';
import type { GridHandle } from '../state/gridHandle';
import { columnName, columnText, columnValue, isEmptyValue } from '../rows/columnValue';

export interface ExportHeader {
  header: string;
  /** The `field` of the column. */
  dataKey: string;
  isTypedText?: boolean;
}

export type ExportRow = Record<string, string>;

export interface GridExportData {
  headers: ExportHeader[];
  rows: ExportRow[];
}

export interface ExportCell<Row> {
  value: unknown;
  formattedValue?: string;
  row: Row;
}

/** The key is the `field` of the column, and `Row` is the type of the rows. */
export type FieldFormatters<Row = never> = Record<string, Formatter<Row>>;
type Formatter<Row> = (value: unknown, cell: ExportCell<Row>) => unknown;

const EXPORT_HIDDEN_FIELDS = ['participant_token', 'passing_token', 'actions'];

const DURATION_FIELDS = [
  'segment_time_millis',
  'race_time_millis',
  'net_time_millis',
  'gross_time_millis',
  'chip_time_millis',
  'lap_time_millis',
  'split_time_millis',
];

export const DEFAULT_EXPORT_FIELD_FORMATTERS: FieldFormatters = Object.fromEntries(
  DURATION_FIELDS.map((field) => [field, formatSignedHms]),
);

const GROUP_EXPORT_FORMATTERS: FieldFormatters<ParticipantFields & ResultFields> = {
  group_id: (_, { row }) => formatParticipantGroups(row, i18next.t('primary')),
  group_rank: (_, { row }) => formatGroupRanks(row),
};

interface ExportOptions {
  fieldFormatters?: FieldFormatters;
  /** Fields to include in each row even if the grid does not show them. */
  alwaysEmbedFields?: readonly string[];
  otherColumns?: readonly AnyColumn[];
}

/** Returns the visible columns and all rows that match the filters, in the order of the grid. */
export function buildGridExportData(grid: GridHandle, options: ExportOptions = {}): GridExportData {
  const { headers, textsOf } = gridTexts(grid, options);
  return { headers, rows: grid.filteredRows().map(textsOf) };
}

/** Returns the headers of the exported columns, and a function that converts a row to text. */
export function gridTexts(grid: GridHandle, options: ExportOptions) {
  const {
    fieldFormatters = DEFAULT_EXPORT_FIELD_FORMATTERS,
    alwaysEmbedFields = [],
    otherColumns = [],
  } = options;
  const formatters = { ...GROUP_EXPORT_FORMATTERS, ...fieldFormatters } as FieldFormatters<GridRow>;
  const columns = [...grid.visibleColumns(), ...otherColumns].filter(isExported);
  const cells = columns.map((column) => ({
    field: column.field,
    textOf: exportText(column, formatters[column.field]),
  }));
  const embedded = alwaysEmbedFields.filter((field) => !columns.some((column) => column.field === field));

  return {
    headers: columns.map((column): ExportHeader => ({
      header: columnName(column),
      dataKey: column.field,
      ...(column.isTypedText && { isTypedText: true }),
    })),
    textsOf: (row: GridRow): ExportRow => {
      const texts: ExportRow = {};
      for (const { field, textOf } of cells) texts[field] = textOf(row);
      for (const field of embedded) {
        const value = embeddedValue(grid, field, row);
        if (value != null) texts[field] = asText(value);
      }
      return texts;
    },
  };
}

function isExported({ field, type, disableExport }: AnyColumn): boolean {
  return type !== 'actions' && !disableExport && !EXPORT_HIDDEN_FIELDS.includes(field);
}

/** Returns the row's value for this field, or else the text of the column, even if the column is hidden. */
function embeddedValue(grid: GridHandle, field: string, row: GridRow): unknown {
  if (row[field] != null) return row[field];
  const column = grid.column(field);
  return column && columnText(column, row);
}

function exportText(column: AnyColumn, formatter: Formatter<GridRow> | undefined) {
  const isSegmentTime = column.field.toLowerCase().startsWith('segment_');
  return (row: GridRow): string => {
    const value = columnValue(column, row);
    const formattedValue = column.valueFormatter?.(value, row);
    const text = formattedValue ?? value ?? row[column.field] ?? '';
    if (formatter) return asText(formatted(formatter, { value, formattedValue, row }, text));
    if (isSegmentTime && !isEmptyValue(value)) return formatSignedHms(value) || asText(text);
    return asText(text);
  };
}

/** Returns the unformatted text if the formatter fails, for example because the row is malformed. */
function formatted(formatter: Formatter<GridRow>, cell: ExportCell<GridRow>, text: unknown): unknown {
  try {
    return formatter(cell.value ?? text, cell);
  } catch {
    return text;
  }
}

function asText(value: unknown): string {
  if (value == null) return '';
  if (typeof value !== 'object') return String(value);
  try {
    return JSON.stringify(value);
  } catch {
    return String(value);
  }
}
