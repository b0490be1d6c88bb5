import CloudOutlined from '@mui/icons-material/CloudOutlined';
import DirectionsRun from '@mui/icons-material/DirectionsRun';
import EditOutlined from '@mui/icons-material/EditOutlined';
import PlaceOutlined from '@mui/icons-material/PlaceOutlined';
import SensorsOutlined from '@mui/icons-material/SensorsOutlined';
import SportsScore from '@mui/icons-material/SportsScore';
import TimerOutlined from '@mui/icons-material/TimerOutlined';
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Divider from '@mui/material/Divider';
import Stack from '@mui/material/Stack';
import { useTheme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import type { Passing } from '../../domain/generated/records';
import { CFG, RACE_TIMING_FORMAT } from '../../domain/rules/domainConstants';
import { mapGenderValue } from '../../domain/rules/genderMapping';
import { countByFrequency } from './passingNotificationRules';

const MAX_ENTRIES = 3;

export function PassingNotice({ passing }: { passing: Passing }) {
  const { t } = useTranslation();
  const { race_name, checkpoint_name, device_name, device_token, lap_id } = passing;
  const isClassical = passing.race_timing_format === RACE_TIMING_FORMAT.CLASSICAL;
  return (
    <Stack direction="row" spacing={2} sx={{ alignItems: 'center' }}>
      <Stack spacing={0.5} sx={{ alignItems: 'center' }}>
        <BibChip passing={passing} />
        <StatusChip status={passing.status ?? ''} label={passing.status ? t(passing.status) : ''} />
      </Stack>
      <Stack spacing={0.5}>
        <IconLine icon={<DeviceIcon passing={passing} />}>
          <strong>{device_name || device_token}</strong>
        </IconLine>
        <Stack direction="row" spacing={1.5}>
          {race_name && (
            <IconLine
              icon={isClassical ? <DirectionsRun fontSize="small" /> : <TimerOutlined fontSize="small" />}
            >
              {race_name}
            </IconLine>
          )}
          {checkpoint_name && (
            <IconLine icon={<PlaceOutlined fontSize="small" />}>
              {checkpoint_name}
              {lap_id === CFG.LAP_FINISH && <SportsScore fontSize="small" />}
              {lap_id != null && lap_id !== CFG.LAP_FINISH && ` • ${t('Lap')}:${lap_id}`}
            </IconLine>
          )}
        </Stack>
      </Stack>
    </Stack>
  );
}

function BibChip({ passing }: { passing: Passing }) {
  const { eventConfig } = useAppConfiguration();
  const { genderColors, getContrastText } = useTheme().palette;
  const { isMale, isFemale } = mapGenderValue(eventConfig?.gender_mapping, passing.gender);
  const color = isMale ? genderColors.male : isFemale ? genderColors.female : genderColors.noGender;
  return (
    <Chip
      label={passing.bib || passing.chip || passing.epc}
      sx={{ bgcolor: color, color: getContrastText(color), fontSize: '1.25rem', fontWeight: 700 }}
    />
  );
}

function StatusChip({ status, label }: { status: string; label: string }) {
  const { passingStatusColors, getContrastText } = useTheme().palette;
  const color = passingStatusColors[status] ?? passingStatusColors.default;
  return <Chip size="small" label={label} sx={{ bgcolor: color, color: getContrastText(color) }} />;
}

function DeviceIcon({ passing }: { passing: Passing }) {
  if (passing.device_token === CFG.DEVICE_TOKEN_MANUAL) return <EditOutlined fontSize="small" />;
  if (!passing.device_name) return null;
  const isLocalReader = passing.device_interface === 'TCPSOCKET';
  return isLocalReader ? <SensorsOutlined fontSize="small" /> : <CloudOutlined fontSize="small" />;
}

export function PassingBatchSummary({ passings }: { passings: readonly Passing[] }) {
  const { t } = useTranslation();
  const unassigned = t('batchPassing.unassignedCheckpoint');
  const statuses = countByFrequency(passings.map(({ status }) => status || 'UNKNOWN'));
  const checkpoints = countByFrequency(passings.map(({ checkpoint_name }) => checkpoint_name || unassigned))
    .slice(0, MAX_ENTRIES)
    .map(([label, count]) => t('batchPassing.entry', { label, count }))
    .join(', ');
  const summary = t('batchPassing.topCheckpoints', { summary: checkpoints || t('batchPassing.noData') });

  return (
    <Stack spacing={1}>
      <IconLine icon={<SensorsOutlined fontSize="small" />}>
        <strong>{t('batchPassing.processed', { count: passings.length })}</strong>
      </IconLine>
      <Divider />
      <IconLine icon={<PlaceOutlined fontSize="small" />}>
        <span title={summary}>{summary}</span>
      </IconLine>
      <IconLine icon={<TimerOutlined fontSize="small" />}>{t('batchPassing.statusSummary')}</IconLine>
      <Stack direction="row" spacing={0.5}>
        {statuses.slice(0, MAX_ENTRIES).map(([status, count]) => (
          <StatusChip
            key={status}
            status={status}
            label={t('batchPassing.statusChip', {
              status: t(status),
              count,
            }).toUpperCase()}
          />
        ))}
      </Stack>
    </Stack>
  );
}

function IconLine({ icon, children }: { icon: ReactNode; children: ReactNode }) {
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: 0.5, typography: 'body2' }}>
      {icon}
      {children}
    </Box>
  );
}
