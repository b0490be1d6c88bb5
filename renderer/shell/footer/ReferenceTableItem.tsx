import TableChartOutlined from '@mui/icons-material/TableChartOutlined';
import IconButton from '@mui/material/IconButton';
import Tooltip from '@mui/material/Tooltip';
import { Suspense, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { EventConfig } from '../../data/AppConfigurationProvider';
import { hasChipBibReferenceTable } from '../../domain/rules/referenceTable';
import { lazyComponent } from '../../ui/lazyComponent';

const ChipBibReferenceDialog = lazyComponent(
  () => import('../../event-design/reference-table/ChipBibReferenceDialog'),
  'ChipBibReferenceDialog',
);

/** Opens the reference table in a dialog, which stays open even after the operator has cleared the table. */
export function ReferenceTableItem({ event }: { event: EventConfig }) {
  const { t } = useTranslation();
  const [isOpen, setIsOpen] = useState(false);
  const count = event.chip_bib_reference_count ?? 0;
  return (
    <>
      {hasChipBibReferenceTable(event) && (
        <Tooltip title={t('Chip-Bib reference table loaded ({{count}} row(s))', { count })}>
          <IconButton onClick={() => setIsOpen(true)} sx={{ p: 0 }}>
            <TableChartOutlined fontSize="small" color="info" />
          </IconButton>
        </Tooltip>
      )}
      <Suspense>
        {isOpen && (
          <ChipBibReferenceDialog
            eventToken={event.event_token ?? ''}
            eventInfo={event}
            onClose={() => setIsOpen(false)}
          />
        )}
      </Suspense>
    </>
  );
}
