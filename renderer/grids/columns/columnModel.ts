import type { Theme } from '@mui/material/styles';
import type { TFunction } from 'i18next';
import type { ReactNode } from 'react';
import type { GenderMapping, Race } from '../../domain/generated/records';
import type { ReaderAddresses } from '../../domain/stores/readerAddresses';

export interface GridCell<Row> {
  row: Row;
  /** What `valueGetter` gave, else the row's own field. */
  value: unknown;
  field: string;
  /** Every row that the grid holds, for cells that compare a row with the others. */
  allRows: () => readonly Row[];
}

export interface GridEditCell<Row> extends GridCell<Row> {
  /** The letter or digit with which the operator began the edit. */
  typedKey?: string;
  /** The value that is stored when the edit ends. */
  setValue: (value: unknown) => void;
  /** Ends the edit and stores the value. */
  finish: () => void;
}

/** A column that shows one field of its rows. The compiler refuses it in a grid whose rows lack that field. */
export type FieldColumn<Row, Field extends keyof Row> = ColumnSettings<Row> & { field: Field };

/** A column whose value is computed from several fields, or drawn without one. */
export type ComputedColumn<Row> = ColumnSettings<Row> & { valueGetter: unknown };

/** One column of a grid of `Row`s. */
export type GridColumn<Row> =
  FieldColumn<Row, keyof Row> | ComputedColumn<Row> | (ColumnSettings<Row> & { type: 'actions' });

/** Rows and columns as the grid itself sees them: it knows no field by name. Screens name their row. */
export type GridRow = Readonly<Record<string, unknown>>;
export type AnyColumn = ColumnSettings<GridRow>;

export interface ColumnSettings<Row> {
  /** The column's key in sorting, filters, layouts and exports; unique within one grid. */
  field: string;
  headerName?: string;
  /** Chooses the filter operators; "actions" columns hold controls and are never exported. */
  type?: 'string' | 'number' | 'actions';
  width?: number;
  /** Share of the free width, used instead of `width`. */
  flex?: number;
  minWidth?: number;
  maxWidth?: number;
  align?: 'left' | 'center' | 'right';
  headerAlign?: 'left' | 'center' | 'right';
  /** May the user show and hide the column? These and the next flags are true unless set. */
  hideable?: boolean;
  groupable?: boolean;
  sortable?: boolean;
  filterable?: boolean;
  /** The backend holds this text of every participant or passing, and can filter a whole list by it. */
  isStoredText?: boolean;
  /** The event's organiser named it. */
  isCustomField?: boolean;
  resizable?: boolean;
  disableExport?: boolean;
  /** The column's name in files and menus, where no icon tells it from another one. */
  exportName?: string;
  /** Somebody typed it, perhaps in a public form: a spreadsheet must not take it for a formula. */
  isTypedText?: boolean;
  /** The value that is sorted, searched, filtered, grouped and exported; absent: the row's own field. */
  valueGetter?: (value: unknown, row: Row) => unknown;
  /** Orders two rows, ascending, where the value is a text that stands for numbers. */
  sortComparator?: (a: Row, b: Row) => number;
  groupingValueGetter?: (value: unknown, row: Row) => unknown;
  /** The value as text: shown when there is no `renderCell`, and exported. */
  valueFormatter?: (value: unknown, row: Row) => string;
  renderHeader?: () => ReactNode;
  /** Draws the cell; called for every visible cell while scrolling, so keep it light. */
  renderCell?: (cell: GridCell<Row>) => ReactNode;
  /** A panel beside the cell while it is pointed at, for more than the text of a `data-tooltip` can tell. */
  renderTooltip?: (row: Row) => ReactNode;
  editable?: boolean | ((row: Row) => boolean);
  /** Draws the cell while it is edited; absent: a text field. */
  renderEditCell?: (cell: GridEditCell<Row>) => ReactNode;
}

/** A column for each checkpoint of a race; `field` is also the key into the row's `checkpointStats`. */
export interface CheckpointDefinition {
  field: string;
  label?: string;
  isStart?: boolean;
  isFinish?: boolean;
}

/** A column for each sector of a lap; `field` is also the key into the row's `sectorTimes`. */
export interface SectorDefinition {
  field: string;
  label?: string;
  shortLabel?: string;
  tooltip?: string;
}

/** What the column factories are given; each reads only what it needs. */
export interface ColumnFactoryOptions {
  t: TFunction;
  theme: Theme;
  genderMapping?: GenderMapping | null;
  /** Precision of every duration shown. */
  timekeeping?: string | null;
  showParticipantStatus?: boolean;
  /** Narrow places: the day of a passing stands in its tooltip only. */
  hidesDay?: boolean;
  showReferenceChipTrace?: boolean;
  participantChip?: string | null;
  /** Of readers whose names do not tell them apart. */
  readerAddresses?: ReaderAddresses;
  races?: readonly Pick<Race, 'race_token' | 'name' | 'timing_format'>[];
  targetLaps?: number | null;
  sectorDefinitions?: readonly SectorDefinition[];
  /** In milliseconds, by the `field` of the sector's column. */
  bestSectorTimes?: Readonly<Record<string, number>>;
  lapNumbers?: readonly number[];
  showClosesLap?: boolean;
  officialTimeLabel?: string;
  checkpointDefinitions?: readonly CheckpointDefinition[];
  customFields?: readonly (string | null)[] | null;
}
