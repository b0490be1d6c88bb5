/*
 * Shows the state of the reference table in the event settings: row count, last update and number
 * of matches. The figures come from a summary query, with the event configuration filling in until
 * it answers. A switch saves whether chip columns are hidden, and a button opens the dialog that
 * manages the rows.
 */
import { useQuery } from '@apollo/client/react';
import TableIcon from '@mui/icons-material/TableChartOutlined';
import { Box, Button, Chip, CircularProgress, FormControlLabel, Switch, Typography } from '@mui/material';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { GetChipBibReferenceSummaryDocument } from '../../data/generated/graphql';
import { useSaveEventConfiguration } from '../../data/useSaveEventConfiguration';
import { showSuccessToast } from '../../ui/toasts/toasts';
import { SettingsCard } from '../event-settings/SettingsCard';
import { ChipBibReferenceDialog } from './ChipBibReferenceDialog';
import { formatReferenceTimestamp } from './referenceTableModel';

export function ReferenceTableCard({ eventToken }: { eventToken: string }) {
  const { t } = useTranslation();
  const { eventConfig } = useAppConfiguration();
  const { save, saving } = useSaveEventConfiguration();
  const [isManaging, setIsManaging] = useState(false);
  // The summary is requested from the server whenever the card mounts, rather than being answered
  // from the cache, since the table may have changed in the meantime.
  const { data, loading } = useQuery(GetChipBibReferenceSummaryDocument, {
    variables: { event_token: eventToken },
    fetchPolicy: 'network-only',
  });
  const summary = data?.getChipBibReferenceSummary;
  // The summary wins over the configuration even when it reports 0, because ?? skips only null and
  // undefined. With 0 in the summary and 500 in the configuration, the tile shows 0.
  const rows = summary?.rows ?? eventConfig?.chip_bib_reference_count ?? 0;
  // Either a row count above zero or the flag in the configuration is enough. The result controls
  // the badge and whether the switch can be used.
  const isLoaded = rows > 0 || eventConfig?.chip_bib_reference_loaded === true;
  const updatedAt = summary?.updated_at ?? eventConfig?.chip_bib_reference_updated_at;

  async function setHideChipColumn(hide_chip_column: boolean) {
    // When saving does not succeed, the success message is skipped. The switch needs no reset, as
    // its position is read from the configuration and not from local state.
    if (!(await save(eventToken, { hide_chip_column }))) return;
    showSuccessToast(
      hide_chip_column
        ? 'Chip columns are now hidden when reference table data is available'
        : 'Chip columns are visible again',
    );
  }

  // The dialog is mounted only while it is being managed, so its filter, draft and preview start
  // afresh each time. It also waits for the configuration, which it requires. The match count
  // shows dots only during the first load; later the known figure stays. Disabling the switch
  // while saving prevents overlapping saves.
  return (
    <SettingsCard
      icon={TableIcon}
      title={t('Reference table')}
      description={t(
        'Use the event chip/EPC to bib reference table to resolve passings and control chip visibility across the event UI.',
      )}
      aside={isLoaded && <Chip size="small" color="success" label={t('Loaded')} />}
    >
      <Box sx={{ display: 'grid', gridTemplateColumns: 'repeat(3, 1fr)', gap: 1.5 }}>
        <ReferenceSummaryTile label={t('Rows')} value={rows} />
        <ReferenceSummaryTile label={t('Updated')} value={formatReferenceTimestamp(updatedAt)} />
        <ReferenceSummaryTile
          label={t('Matched count')}
          value={loading && !summary ? '…' : (summary?.matched_count ?? 0)}
        />
      </Box>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 1, mt: 2 }}>
        <FormControlLabel
          label={t('Hide chip columns across the event UI')}
          disabled={!isLoaded || saving}
          control={
            <Switch
              checked={isLoaded && eventConfig?.hide_chip_column === true}
              onChange={(_event, isOn) => void setHideChipColumn(isOn)}
            />
          }
          sx={{ mr: 'auto' }}
        />
        {saving && <CircularProgress size={18} />}
        <Button variant="outlined" onClick={() => setIsManaging(true)}>
          {t('Manage table')}
        </Button>
      </Box>
      {isManaging && eventConfig && (
        <ChipBibReferenceDialog
          eventToken={eventToken}
          eventInfo={eventConfig}
          onClose={() => setIsManaging(false)}
        />
      )}
    </SettingsCard>
  );
}

function ReferenceSummaryTile({ label, value }: { label: string; value: string | number }) {
  return (
    <Box sx={{ p: 1.5, border: 1, borderColor: 'divider', borderRadius: 1 }}>
      <Typography variant="caption" sx={{ color: 'text.secondary' }}>
        {label}
      </Typography>
      <Typography sx={{ fontWeight: 600 }}>{value}</Typography>
    </Box>
  );
}
