import type { AnyColumn } from '../columns/columnModel';
import { useGrid } from '../state/GridContext';
import { exportGridToCsv } from './exportGridToCsv';
import { exportGridToPdf } from './exportGridToPdf';
import { ExportMenu } from './ExportMenu';
import type { FieldFormatters } from './gridExportData';

interface GridExportMenuProps {
  /** Without the extension. By default, this is the title. A function is called when the export starts. */
  fileName?: string | (() => string);
  title: string;
  fieldFormatters?: FieldFormatters;
  filterSummary?: readonly string[];
  /** Hidden columns to include in the CSV file if at least one row has a value for them. */
  otherColumns?: readonly AnyColumn[];
}

/** Exports all pages as CSV, or the current page as PDF. */
export function GridExportMenu(props: GridExportMenuProps) {
  const { fileName, title, fieldFormatters, filterSummary, otherColumns } = props;
  const { apiRef, readAllRows } = useGrid();
  const name = () =>
    typeof fileName === 'function' ? fileName() : (fileName ?? title.replaceAll(': ', ' - '));
  const exportPdf = (mode: 'open' | 'print') =>
    void exportGridToPdf({ apiRef, title, fileName: name(), fieldFormatters, filterSummary, mode });

  return (
    <ExportMenu
      onExportCsv={(onProgress) =>
        exportGridToCsv({ apiRef, fileName: name(), fieldFormatters, otherColumns, readAllRows, onProgress })
      }
      onExportPdf={() => exportPdf('open')}
      onPrintPdf={() => exportPdf('print')}
    />
  );
}
