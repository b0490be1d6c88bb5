import { useGrid } from '../GridContext';
import { exportGridToCsv } from './exportGridToCsv';
import { exportGridToPdf } from './exportGridToPdf';
import { ExportMenu } from './ExportMenu';
import type { FieldFormatters } from './gridExportData';

interface GridExportMenuProps {
  /** Without its ending. A function is asked at the moment of the export. */
  fileName: string | (() => string);
  /** Of the PDF report. */
  title: string;
  fieldFormatters?: FieldFormatters;
  filterSummary?: readonly string[];
}

/** Exports what the surrounding grid shows, as CSV, as PDF or to the printer. */
export function GridExportMenu({ fileName, title, fieldFormatters, filterSummary }: GridExportMenuProps) {
  const { apiRef } = useGrid();
  const name = () => (typeof fileName === 'string' ? fileName : fileName());
  const exportPdf = (mode: 'open' | 'print') =>
    void exportGridToPdf({ apiRef, title, fileName: `${name()}.pdf`, fieldFormatters, filterSummary, mode });

  return (
    <ExportMenu
      onExportCsv={() => exportGridToCsv({ apiRef, fileName: name(), fieldFormatters })}
      onExportPdf={() => exportPdf('open')}
      onPrintPdf={() => exportPdf('print')}
    />
  );
}
