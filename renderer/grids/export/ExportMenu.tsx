import ExportIcon from '@mui/icons-material/FileDownloadOutlined';
import { Button, ListSubheader, Menu, MenuItem, Tooltip } from '@mui/material';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useGrid } from '../GridContext';

interface ExportMenuProps {
  onExportCsv: () => void;
  onExportPdf: () => void;
  onPrintPdf: () => void;
}

/** The export button of a grid's toolbar. */
export function ExportMenu({ onExportCsv, onExportPdf, onPrintPdf }: ExportMenuProps) {
  const { t } = useTranslation();
  const { texts, onServer, paging, filteredRows } = useGrid();
  const isOnePageOfMany = onServer && paging !== null && paging.rowCount > filteredRows.length;
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const entries = [
    { label: t('Download_as_CSV'), run: onExportCsv },
    { label: t('Download_as_PDF'), run: onExportPdf },
    { label: t('Print (PDF)'), run: onPrintPdf },
  ];

  return (
    <>
      <Tooltip title={texts.toolbarExportLabel} enterDelay={1000}>
        <Button
          size="small"
          variant="text"
          startIcon={<ExportIcon />}
          aria-haspopup="menu"
          aria-expanded={anchor !== null}
          onClick={(event) => setAnchor(event.currentTarget)}
        >
          {texts.toolbarExport}
        </Button>
      </Tooltip>
      <Menu
        anchorEl={anchor}
        open={anchor !== null}
        onClose={() => setAnchor(null)}
        slotProps={{ paper: { sx: { bgcolor: 'custom.menuBackground' } }, list: { dense: true } }}
      >
        {isOnePageOfMany && (
          <ListSubheader role="presentation" sx={{ bgcolor: 'inherit', lineHeight: 2.5 }}>
            {t('This page only: {{rows}} of {{total}} rows', {
              rows: filteredRows.length.toLocaleString(),
              total: paging.rowCount.toLocaleString(),
            })}
          </ListSubheader>
        )}
        {entries.map(({ label, run }) => (
          <MenuItem
            key={label}
            onClick={() => {
              setAnchor(null);
              run();
            }}
          >
            {label}
          </MenuItem>
        ))}
      </Menu>
    </>
  );
}
