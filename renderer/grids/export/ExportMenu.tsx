import { useTranslation } from 'react-i18next';
import { useGrid } from '../GridContext';
import { ExportButton } from './ExportButton';

interface ExportMenuProps {
  onExportCsv: () => void;
  onExportPdf: () => void;
  onPrintPdf: () => void;
}

/** The export button of a grid's toolbar. */
export function ExportMenu({ onExportCsv, onExportPdf, onPrintPdf }: ExportMenuProps) {
  const { t } = useTranslation();
  const { onServer, paging, filteredRows } = useGrid();
  const isOnePageOfMany = onServer && paging !== null && paging.rowCount > filteredRows.length;
  const entries = [
    { label: t('Download_as_CSV'), run: onExportCsv },
    { label: t('Download_as_PDF'), run: onExportPdf },
    { label: t('Print (PDF)'), run: onPrintPdf },
  ];

  const note =
    isOnePageOfMany &&
    t('This page only: {{rows}} of {{total}} rows', {
      rows: filteredRows.length.toLocaleString(),
      total: paging.rowCount.toLocaleString(),
    });
  return <ExportButton entries={entries} note={note} />;
}
