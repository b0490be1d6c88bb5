/*
 * Shows one timing device as a card with its identity, its passing figures and its controls.
 * DeviceCard resolves the checkpoint names and hands three finished parts to DeviceCardLayout,
 * which only arranges them. The texts and colours that depend on the state of the device mostly
 * come from deviceCardModel, so the components here mainly translate and place them. No state is
 * kept here; the card changes when it gets a new device.
 */
import BatteryChargingFull from '@mui/icons-material/BatteryChargingFull';
import BatteryStd from '@mui/icons-material/BatteryStd';
import ErrorOutlined from '@mui/icons-material/ErrorOutlined';
import SportsOutlined from '@mui/icons-material/SportsOutlined';
import Thermostat from '@mui/icons-material/Thermostat';
import Chip from '@mui/material/Chip';
import Stack from '@mui/material/Stack';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { format, formatDistanceToNow, isValid } from 'date-fns';
import { useTranslation } from 'react-i18next';
import { stripTimeZone } from '../../domain/formats/stripTimeZone';
import { isCloudDevice, isFileDevice } from '../../domain/rules/deviceRecord';
import type { Choice } from '../../ui/dialogs/ChoiceField';
import { errorText } from '../../ui/toasts/toasts';
import type { EventDevice } from '../provider/devicesState';
import { DeviceActions, type DeviceHandlers } from './DeviceActions';
import { DeviceCardLayout, DeviceCheckpointChips } from './DeviceCardLayout';
import {
  detailLine,
  deviceTitle,
  hasPowerChips,
  judgeName,
  powerChip,
  stateColor,
  statusChip,
  temperatureColor,
} from './deviceCardModel';
import { describeDeviceSharing } from './deviceSharing';
import { interfaceIcons } from './interfaceIcons';

interface DeviceCardProps {
  device: EventDevice;
  checkpointsOptions: readonly Choice[];
  handlers: DeviceHandlers;
}

export function DeviceCard({ device, checkpointsOptions, handlers }: DeviceCardProps) {
  const { t } = useTranslation();
  // A checkpoint without a matching option is kept and labelled Unknown, so the number of chips
  // still equals the number of assigned checkpoints. Its value is kept as well, because the chips
  // use it as their key.
  const checkpoints = (device.checkpoints ?? []).map(
    (value) => checkpointsOptions.find((option) => option.value === value) ?? { value, label: t('Unknown') },
  );
  return (
    <DeviceCardLayout
      label={deviceTitle(device, t)}
      borderColor={stateColor(device)}
      identity={<DeviceIdentity device={device} checkpoints={checkpoints} />}
      metrics={<DevicePassingMetrics device={device} />}
      actions={<DeviceActions device={device} handlers={handlers} />}
    />
  );
}

/**
 * Combines the icon, the title, the status chips, the checkpoints and a few lines of detail. Each
 * chip appears only if its source returns something.
 */
function DeviceIdentity({ device, checkpoints }: { device: EventDevice; checkpoints: Choice[] }) {
  const { t } = useTranslation();
  // The cloud test comes first, so a device that passed both tests would get the cloud icon.
  // Whatever is neither cloud nor file counts as local.
  const Icon = interfaceIcons[isCloudDevice(device) ? 'cloud' : isFileDevice(device) ? 'file' : 'local'];
  const status = statusChip(device);
  const judge = judgeName(device);
  const sharing = describeDeviceSharing(device);
  // Parts that do not apply end up as empty or undefined and are filtered out before joining,
  // which avoids blank lines. The line breaks show only because the caption uses pre-wrap.
  const lines = [
    detailLine(device, t),
    sharing?.owner && t('Shared by {{owner}}', sharing),
    sharing?.timeLeft && t('Sharing expires in {{timeLeft}}', sharing),
  ];
  return (
    <Stack direction="row" spacing={2} sx={{ alignItems: 'center' }}>
      <Icon sx={{ fontSize: 32, color: 'text.secondary' }} />
      <Stack spacing={0.75} sx={{ minWidth: 0, overflowWrap: 'anywhere' }}>
        <Stack direction="row" sx={{ alignItems: 'center', flexWrap: 'wrap', gap: 1 }}>
          <Typography component="h2" sx={{ fontWeight: 700 }}>
            {deviceTitle(device, t)}
          </Typography>
          {status && <Chip size="small" color={status.color} label={t(status.label)} />}
          {judge && <Chip size="small" icon={<SportsOutlined />} label={judge} />}
          {sharing && <Chip size="small" color={sharing.color} label={t(sharing.label)} />}
          {hasPowerChips(device) && <DevicePowerChips device={device} />}
          {device.error && (
            <Tooltip describeChild title={errorText(device.error)}>
              <Chip size="small" color="error" icon={<ErrorOutlined />} label={t('Error')} />
            </Tooltip>
          )}
        </Stack>
        <DeviceCheckpointChips checkpoints={checkpoints} />
        <Typography variant="caption" sx={{ color: 'text.secondary', whiteSpace: 'pre-wrap' }}>
          {lines.filter(Boolean).join('\n')}
        </Typography>
      </Stack>
    </Stack>
  );
}

function DevicePowerChips({ device }: { device: EventDevice }) {
  const { t } = useTranslation();
  // The tooltip is split off because it belongs to the Tooltip; the remaining label and color are
  // spread onto the chip.
  const { tooltip, ...power } = powerChip(device, t);
  // The label tests for null or undefined, not for a falsy value, so a reading of 0 is shown as
  // 0°C and not as N/A.
  const celsius = device.temperature_celsius;
  return (
    <>
      <Tooltip describeChild title={tooltip}>
        <Chip
          size="small"
          variant="outlined"
          icon={device.charging ? <BatteryChargingFull /> : <BatteryStd />}
          {...power}
        />
      </Tooltip>
      <Chip
        size="small"
        variant="outlined"
        icon={<Thermostat />}
        color={temperatureColor(celsius)}
        label={celsius == null ? t('N/A') : `${celsius}°C`}
      />
    </>
  );
}

/**
 * Shows the number of passings and the age of the last one. The age is worked out during rendering
 * and no timer runs here, so it stays as it is until the card renders again.
 */
function DevicePassingMetrics({ device }: { device: EventDevice }) {
  const { t } = useTranslation();
  const { total_passings, last_passing_timestamp } = device;
  // The date may be invalid, and date-fns throws when it formats an invalid date. Both uses below
  // therefore check isValid first; with an empty title the tooltip does not open.
  const last = new Date(stripTimeZone(last_passing_timestamp));
  // Tells two cases apart: no timestamp at all gives N/A, while one that cannot be parsed gives
  // Invalid_Date.
  const withoutTime = t(last_passing_timestamp ? 'Invalid_Date' : 'N/A');
  // An output element is a live region by default. Setting aria-live to off keeps screen readers
  // from announcing each new count during a race.
  return (
    <Stack sx={{ alignItems: 'flex-start' }}>
      <Typography variant="caption" sx={{ color: 'text.secondary' }}>
        {t('Passings')}
      </Typography>
      <Typography variant="h6" component="output" aria-live="off" sx={{ fontWeight: 700, lineHeight: 1.2 }}>
        {total_passings ?? 0}
      </Typography>
      <Tooltip describeChild title={isValid(last) ? format(last, 'PPpp') : ''}>
        <Typography variant="caption" sx={{ color: 'text.secondary' }}>
          {t('Last')}: {isValid(last) ? formatDistanceToNow(last, { addSuffix: true }) : withoutTime}
        </Typography>
      </Tooltip>
    </Stack>
  );
}
