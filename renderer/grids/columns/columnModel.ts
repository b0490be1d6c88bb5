import type { Theme } from '@mui/material/styles';
import type { TFunction } from 'i18next';
import type { ReactNode } from 'react';
import type { GenderMapping, Race } from '../../domain/generated/records';
import type { ReaderAddresses } from '../../domain/stores/readerAddresses';

export interface GridCell<Row> {
  row: Row;
  /** The result of the column's `valueGetter`, or the value of the row's `field`. */
  value: unknown;
  field: string;
  allRows: () => readonly Row[];
}

export interface GridEditCell<Row> extends GridCell<Row> {
  typedKey?: string;
  /** The value is saved when the edit ends. */
  setValue: (value: unknown) => void;
  finish: () => void;
}

export type FieldColumn<Row, Field extends keyof Row> = ColumnSettings<Row> & { field: Field };

export type ComputedColumn<Row> = ColumnSettings<Row> & { valueGetter: unknown };

export type GridColumn<Row> =
  FieldColumn<Row, keyof Row> | ComputedColumn<Row> | (ColumnSettings<Row> & { type: 'actions' });

/** A row of any type, for the code of the grid itself. Screens use `GridColumn` with the type of their rows. */
export type GridRow = Readonly<Record<string, unknown>>;
export type AnyColumn = ColumnSettings<GridRow>;

export interface ColumnSettings<Row> {
  /**
   * Identifies the column in sorting, filters, layouts and exports. Each column of a grid needs a different `field`.
   */
  field: string;
  headerName?: string;
  /** Determines the filter operators. Columns of type "actions" contain buttons and are never exported. */
  type?: 'string' | 'number' | 'actions';
  width?: number;
  /** The column's share of the remaining grid width. Overrides `width`. */
  flex?: number;
  minWidth?: number;
  maxWidth?: number;
  align?: 'left' | 'center' | 'right';
  headerAlign?: 'left' | 'center' | 'right';
  /** True by default, like `groupable`, `sortable` and `filterable`. */
  hideable?: boolean;
  groupable?: boolean;
  sortable?: boolean;
  filterable?: boolean;
  /** The backend can only filter by columns whose text it stores. */
  isStoredText?: boolean;
  isCustomField?: boolean;
  resizable?: boolean;
  disableExport?: boolean;
  /** The name in exports and menus. Needed if the header is not clear without its icon. */
  exportName?: string;
  /**
   * Whether the column contains text that people typed. Exports protect this text, so that spreadsheets do not run it
   * as a formula.
   */
  isTypedText?: boolean;
  /** The value for sorting, searching, filtering, grouping and exports. */
  valueGetter?: (value: unknown, row: Row) => unknown;
  /** For ascending order. Needed if the column's value is text that should be sorted as a number. */
  sortComparator?: (a: Row, b: Row) => number;
  groupingValueGetter?: (value: unknown, row: Row) => unknown;
  /** The text for exports, and for cells without `renderCell`. */
  valueFormatter?: (value: unknown, row: Row) => string;
  renderHeader?: () => ReactNode;
  /** Must be fast, because it runs for every visible cell while the user scrolls. */
  renderCell?: (cell: GridCell<Row>) => ReactNode;
  /** A panel next to the hovered cell, for details that do not fit into a `data-tooltip`. */
  renderTooltip?: (row: Row) => ReactNode;
  editable?: boolean | ((row: Row) => boolean);
  renderEditCell?: (cell: GridEditCell<Row>) => ReactNode;
}

/** `field` is also the key of the checkpoint in the row's `checkpointStats`. */
export interface CheckpointDefinition {
  field: string;
  label?: string;
  isStart?: boolean;
  isFinish?: boolean;
}

/** `field` is also the key of the sector in the row's `sectorTimes`. */
export interface SectorDefinition {
  field: string;
  label?: string;
  shortLabel?: string;
  tooltip?: string;
}

export interface ColumnFactoryOptions {
  t: TFunction;
  theme: Theme;
  genderMapping?: GenderMapping | null;
  timekeeping?: string | null;
  showParticipantStatus?: boolean;
  /** Whether the day of a passing appears only in the tooltip, to save space. */
  hidesDay?: boolean;
  showReferenceChipTrace?: boolean;
  participantChip?: string | null;
  readerAddresses?: ReaderAddresses;
  races?: readonly Pick<Race, 'race_token' | 'name' | 'timing_format'>[];
  targetLaps?: number | null;
  sectorDefinitions?: readonly SectorDefinition[];
  bestSectorTimes?: Readonly<Record<string, number>>;
  lapNumbers?: readonly number[];
  showClosesLap?: boolean;
  officialTimeLabel?: string;
  checkpointDefinitions?: readonly CheckpointDefinition[];
  customFields?: readonly (string | null)[] | null;
}
