import ExportIcon from '@mui/icons-material/FileDownloadOutlined';
import { Button, Menu, MenuItem, Tooltip } from '@mui/material';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SCOPE_TO_LABEL } from '../../domain/results/rankingScopes';
import type { PodiumExportAction } from './podiumReport';
import type { Podiums } from './usePodiums';

export function PodiumExportMenu({ podiums }: { podiums: Podiums }) {
  const { t } = useTranslation();
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const { groups, groupKey: group, rows } = podiums;
  const isOverall = podiums.scope === 'OVERALL';
  const scope = t(SCOPE_TO_LABEL[podiums.scope]);
  const current = group
    ? t('{{scope}} {{group}} podium only', { scope, group })
    : t('Current {{scope}} podium only', { scope: scope.toLowerCase() });
  const entries: [PodiumExportAction, label: string, isOffered: boolean][] = [
    ['current-podium', isOverall ? t('Overall podium only') : current, rows.length > 0],
    [
      'current-scope-all',
      isOverall ? t('All podiums') : t('All {{scope}} podiums', { scope }),
      groups.length > 0,
    ],
    [
      'current-scope-completed',
      isOverall ? t('Only filled podium') : t('Only filled {{scope}} podiums', { scope }),
      groups.some(podiums.isFilled),
    ],
  ];

  return (
    <>
      <Tooltip describeChild title={t('Export')} enterDelay={1000}>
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
        {entries.map(([action, label, isOffered]) => (
          <MenuItem
            key={action}
            disabled={!isOffered}
            onClick={() => {
              setAnchor(null);
              podiums.exportPodiumPdf(action);
            }}
          >
            {label}
          </MenuItem>
        ))}
      </Menu>
    </>
  );
}
