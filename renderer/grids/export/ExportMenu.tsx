import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { pageLocale } from '../../domain/formats/pageLocale';
import { showErrorToast } from '../../ui/toasts/toasts';
import { useGrid } from '../state/GridContext';
import { ExportButton } from './ExportButton';

interface ExportMenuProps {
  onExportCsv: (onProgress: (share: number) => void) => Promise<void>;
  onExportPdf: () => void;
  onPrintPdf: () => void;
}

export function ExportMenu({ onExportCsv, onExportPdf, onPrintPdf }: ExportMenuProps) {
  const { t } = useTranslation();
  const { onServer, paging, filteredRows } = useGrid();
  const [progress, setProgress] = useState<number | null>(null);
  const isOnePageOfMany = onServer && paging !== null && paging.rowCount > filteredRows.length;

  function exportCsv(): void {
    setProgress(0);
    onExportCsv(setProgress)
      .catch((error: unknown) => showErrorToast(error))
      .finally(() => setProgress(null));
  }

  const entries = [
    { label: t('Download_as_CSV'), run: exportCsv },
    { label: t('Download_as_PDF'), run: onExportPdf },
    { label: t('Print (PDF)'), run: onPrintPdf },
  ];

  const note =
    isOnePageOfMany &&
    t('The PDF contains only this page: {{rows}} of {{total}} rows', {
      rows: filteredRows.length.toLocaleString(pageLocale()),
      total: paging.rowCount.toLocaleString(pageLocale()),
    });
  return <ExportButton entries={entries} note={note} progress={progress} />;
}
