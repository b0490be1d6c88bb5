import type { AnyColumn } from '../columns/columnModel';
import { useGrid } from '../state/GridContext';
import { exportGridToCsv } from './exportGridToCsv';
import { exportGridToPdf } from './exportGridToPdf';
import { ExportMenu } from './ExportMenu';
import type { FieldFormatters } from './gridExportData';

interface GridExportMenuProps {
  /** Without its ending; absent: the title. A function is asked at the moment of the export. */
  fileName?: string | (() => string);
  /** Of the PDF report. */
  title: string;
  fieldFormatters?: FieldFormatters;
  filterSummary?: readonly string[];
  /** Columns that a CSV file has too once somebody fills them, in sight or not. */
  otherColumns?: readonly AnyColumn[];
}

/** Exports what the surrounding grid shows: its whole list as CSV, its page as PDF or to the printer. */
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
