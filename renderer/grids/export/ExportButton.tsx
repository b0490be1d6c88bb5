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

/** "Export" with a menu of files to make; `note` stands above them. It needs no grid around it. */
export function ExportButton({ entries, note }: { entries: readonly ExportEntry[]; note?: string | false }) {
  const { t } = useTranslation();
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  return (
    <>
      <Tooltip title={t('Export')} enterDelay={1000}>
        <Button
          size="small"
          variant="text"
          startIcon={<ExportIcon />}
          aria-haspopup="menu"
          aria-expanded={anchor !== null}
          onClick={(event) => setAnchor(event.currentTarget)}
          sx={{ flexShrink: 0 }}
        >
          {t('Export')}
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
