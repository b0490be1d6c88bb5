import type { AnyColumn } from '../columns/columnModel';
import { useGrid } from '../state/GridContext';
import { exportGridToCsv } from './exportGridToCsv';
import { exportGridToPdf } from './exportGridToPdf';
import { ExportMenu } from './ExportMenu';
import type { FieldFormatters } from './gridExportData';

interface GridExportMenuProps {
  /** Without the extension. By default the title. If it is a function, it is called when the export starts. */
  fileName?: string | (() => string);
  /** The title of the PDF report. */
  title: string;
  fieldFormatters?: FieldFormatters;
  filterSummary?: readonly string[];
  /** Hidden columns that the CSV file includes if any row has a value in them. */
  otherColumns?: readonly AnyColumn[];
}

/** Exports the surrounding grid: all of its pages as CSV, or the current page as PDF. */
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
