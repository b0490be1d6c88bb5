import type { SvgIconComponent } from '@mui/icons-material';
import ExportIcon from '@mui/icons-material/FileDownloadOutlined';
import { Button, ListSubheader, Menu, MenuItem, Tooltip } from '@mui/material';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';

interface ExportEntry {
  label: string;
  icon?: SvgIconComponent;
  disabled?: boolean;
  run: () => void;
}

interface ExportButtonProps {
  entries: readonly ExportEntry[];
  note?: string | false;
  /** From 0 to 1. */
  progress?: number | null;
}

export function ExportButton({ entries, note, progress = null }: ExportButtonProps) {
  const { t } = useTranslation();
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  return (
    <>
      <Tooltip title={progress === null ? t('Export') : ''} enterDelay={1000}>
        <Button
          size="small"
          variant="text"
          startIcon={<ExportIcon />}
          disabled={progress !== null}
          aria-haspopup="menu"
          aria-expanded={anchor !== null}
          onClick={(event) => setAnchor(event.currentTarget)}
          sx={{ flexShrink: 0 }}
        >
          {progress === null ? t('Export') : `${t('Exporting...')} ${Math.floor(progress * 100)} %`}
        </Button>
      </Tooltip>
      <Menu
        anchorEl={anchor}
        open={anchor !== null}
        onClose={() => setAnchor(null)}
        slotProps={{ paper: { sx: { bgcolor: 'custom.menuBackground' } }, list: { dense: true } }}
      >
        {note && (
          <ListSubheader role="presentation" sx={{ bgcolor: 'inherit', lineHeight: 2.5 }}>
            {note}
          </ListSubheader>
        )}
        {entries.map(({ label, icon: Icon, disabled, run }) => (
          <MenuItem
            key={label}
            disabled={disabled}
            onClick={() => {
              setAnchor(null);
              run();
            }}
          >
            {Icon && <Icon fontSize="small" sx={{ mr: 1 }} />}
            {label}
          </MenuItem>
        ))}
      </Menu>
    </>
  );
}
