/*
 * Decides what a device card shows and offers, as functions of the device record without any React
 * code. One part gives texts and colours: title, detail line, status, battery and temperature. The
 * other gives the possible actions, for which the model's entry in ABILITIES is combined with the
 * run mode and the state of the device. An unfinished configuration is tested early in most of
 * these functions, because it outranks what the device itself reports.
 */
import type { ChipProps } from '@mui/material/Chip';
import type { TFunction } from 'i18next';
import { decimalText } from '../../domain/formats/pageLocale';
import {
  addressOf,
  deviceCode,
  DRELIX_MODEL,
  FEIBOT_MODEL,
  isCloudDevice,
  isDeviceConfigPending,
  isDeviceReading,
  isDrelixCloudBox,
  isFileDevice,
  isLocalReader,
  isPexlaApp,
  LLRP_MODEL,
} from '../../domain/rules/deviceRecord';
import type { EventDevice } from '../provider/devicesState';

type ChipColor = NonNullable<ChipProps['color']>;
type Ability = 'start' | 'sync' | 'rewind';

/**
 * What each local reader model can do. A model that is not listed can do none of this, and one
 * without start, such as Westhold IDEC, gets no Start or Stop button.
 */
const ABILITIES = new Map<string | null | undefined, Ability[]>([
  [DRELIX_MODEL, ['start', 'sync', 'rewind']],
  ['Zentro 5', ['start', 'sync']],
  ['RACE RESULT Decoder', ['start', 'sync', 'rewind']],
  [FEIBOT_MODEL, ['start', 'sync']],
  ['Ultra RFID Timing', ['start', 'sync', 'rewind']],
  [LLRP_MODEL, ['start']],
  ['Westhold IDEC', ['rewind']],
]);

/**
 * Keyed by the code that deviceCode returns for the status. Several codes share a display, for
 * example START and READING. CONFIG_PENDING is also set by statusChip itself.
 */
const DEVICE_STATUS_DISPLAY: Record<string, [label: string, color: ChipColor]> = {
  NOT_SET: ['Not Set', 'default'],
  CONFIG_PENDING: ['Configuration pending', 'warning'],
  CONNECTING: ['Connecting', 'info'],
  SYNCING: ['Pending sync', 'info'],
  STAND_BY: ['Stand By', 'default'],
  NOT_AVAILABLE: ['N/A', 'error'],
  CONNECTED: ['Connected', 'success'],
  LISTENING: ['Listening', 'info'],
  ONLINE: ['Online', 'success'],
  OFFLINE: ['Offline', 'error'],
  DISCONNECTED: ['Disconnected', 'error'],
  START: ['Reading', 'success'],
  STOP: ['Stand By', 'default'],
  READING: ['Reading', 'success'],
  READER_ERROR: ['Reader Error', 'error'],
  READERNOTOK: ['Reader Error', 'error'],
};

/**
 * Returns null for devices that are neither local readers nor Drelix cloud boxes, unless they are
 * marked isOptimistic. A pending configuration replaces the reported status, and a code without an
 * entry becomes Unknown_Status.
 */
export function statusChip(device: EventDevice): { label: string; color: ChipColor } | null {
  if (!isLocalReader(device) && !isDrelixCloudBox(device) && !device.isOptimistic) return null;
  const status = isDeviceConfigPending(device) ? 'CONFIG_PENDING' : deviceCode(device.device_status);
  const [label, color] = DEVICE_STATUS_DISPLAY[status] ?? ['Unknown_Status', 'default'];
  return { label, color };
}

/**
 * The first match wins: a device marked isOptimistic is info even if its configuration is pending.
 * Only after that does processing decide between success and error, with a neutral colour if its
 * state is unknown.
 */
export function stateColor(device: EventDevice): string {
  if (device.isOptimistic) return 'info.main';
  if (isDeviceConfigPending(device)) return 'warning.main';
  if (typeof device.process_passings !== 'boolean') return 'text.disabled';
  return device.process_passings ? 'success.main' : 'error.main';
}

/**
 * Drops empty, null and other falsy parts, so no separator is left dangling.
 */
const joined = (parts: unknown[], separator: string) => parts.filter(Boolean).join(separator);

/**
 * For LLRP readers the title is brand and reader model. If both are missing, the joined text is
 * empty and the device name is used, then Unknown_Device.
 */
export function deviceTitle(device: EventDevice, t: TFunction): string {
  if (device.device_name === 'BACKUP_FILE') return t('Backup');
  const make = device.device_model === LLRP_MODEL && joined([device.device_brand, device.reader_model], ' ');
  return make || device.device_name || t('Unknown_Device');
}

/**
 * Needs an active session as well as a name; a name of spaces only is trimmed to nothing and gives
 * an empty string.
 */
export function judgeName(device: EventDevice): string {
  return (isPexlaApp(device) && device.pexla_session_active && device.pexla_judge_name?.trim()) || '';
}

/**
 * Picks the one detail that identifies the kind of device: connection data for readers, the
 * current file for backups, the public ID for Pexla, otherwise a serial number where one is
 * expected. An empty string means that the card shows no such line.
 */
export function detailLine(device: EventDevice, t: TFunction): string {
  if (isLocalReader(device)) return readerDetails(device, t);
  if (isFileDevice(device)) return device.current_file || device.device_status || '';
  if (isPexlaApp(device)) return device.pexla_public_id ?? '';
  const hasSerial = isDrelixCloudBox(device) || /tavik cloud chronel/i.test(device.device_model ?? '');
  return (hasSerial && device.device_serial_number) || '';
}

function readerDetails(device: EventDevice, t: TFunction): string {
  if (isDeviceConfigPending(device)) return t('Configuration pending');
  const parts = [addressOf(device)];
  if (device.device_model === LLRP_MODEL) {
    // Negative ports are dropped, but 0 is kept because a list of only 0 means Auto. So [0] gives
    // Auto with a reader-managed mux time, [1, 2] gives 1,2 and an empty list gives N/A.
    const ports = (device.llrp_antennas ?? []).filter((port) => port >= 0).join(',');
    // Fractions are cut off, so 150.7 becomes 150 ms, while 0.4 becomes 0 and is shown as N/A.
    const dwell = Math.trunc(device.llrp_antenna_mux_ms ?? 0);
    const muxTime = dwell > 0 ? `${dwell} ms` : t('N/A');
    parts.push(`${t('Antenna ports')}: ${ports === '0' ? t('Auto') : ports || t('N/A')}`);
    parts.push(`${t('Mux time')}: ${ports === '0' ? t('Reader managed') : muxTime}`);
  }
  if (device.device_model === FEIBOT_MODEL) parts.push(device.reader_status ?? '');
  return joined(parts, '  •  ');
}

export function hasPowerChips(device: EventDevice): boolean {
  if (isDeviceConfigPending(device) || device.device_model === LLRP_MODEL) return false;
  return isLocalReader(device) || device.device_model === DRELIX_MODEL;
}

/** Returns the colour of the first limit that the value reaches. */
const colorFrom = (value: number, limits: [min: number, color: ChipColor][]) =>
  limits.find(([min]) => value >= min)?.[1] ?? 'error';

/**
 * Describes the battery chip. The limits passed to colorFrom must run from high to low, because it
 * takes the first one reached; a value below the last limit is an error.
 */
export function powerChip(device: EventDevice, t: TFunction) {
  // The default replaces only undefined. A null level stays null, which is what selects the
  // voltage or N/A below.
  const { battery_percentage: battery = 0, voltage, charging } = device;
  if (device.device_model === 'Ultra RFID Timing' && battery === null && typeof voltage === 'number') {
    const label = `${decimalText(voltage, 1)}V`;
    // The colour uses the exact voltage, the label the rounded one: 23.46 is shown as 23.5V and is
    // a warning, and anything under 23 is an error.
    const color = colorFrom(voltage, [
      [24, 'success'],
      [23, 'warning'],
    ]);
    return { label, color, tooltip: `${t('Voltage')}: ${label}` };
  }
  // An unknown level counts as 0 for the colour, so N/A appears as an error. Rounding affects only
  // the label.
  return {
    label: battery === null ? t('N/A') : `${Math.round(battery)}%`,
    color: colorFrom(battery ?? 0, [
      [75, 'success'],
      [50, 'primary'],
      [25, 'warning'],
    ]),
    tooltip: t(charging ? 'Charging' : 'Not_Charging'),
  };
}

/**
 * Below 60 is info, 60 up to and including 72 is default, and above 72 is error.
 */
export function temperatureColor(celsius: number | null | undefined): ChipColor {
  if (celsius == null) return 'default';
  if (celsius < 60) return 'info';
  return celsius > 72 ? 'error' : 'default';
}

function readerCan(device: EventDevice, ability: Ability): boolean {
  return ABILITIES.get(device.device_model)?.includes(ability) ?? false;
}

/** Only the desktop application can control readers on the local network. */
export function mainAction(device: EventDevice, isDesktop: boolean): 'configure' | 'start' | 'stop' | null {
  // Comes before the start rules, so a reader that lacks its configuration is never offered Start.
  // In a browser it gets no button at all.
  if (isDeviceConfigPending(device)) return isDesktop ? 'configure' : null;
  // Local readers depend on the run mode and the model. Cloud boxes can also be started from a
  // browser, but only once they have a serial number and are no longer marked isOptimistic.
  const canStart = isLocalReader(device)
    ? isDesktop && readerCan(device, 'start')
    : isDrelixCloudBox(device) && !device.isOptimistic && Boolean(device.device_serial_number);
  if (!canStart) return null;
  return isDeviceReading(device) ? 'stop' : 'start';
}

export type DeviceMenuAction =
  'configure' | 'connect' | 'disconnect' | 'sync' | 'rewind' | 'remove' | 'purge' | 'spy';

/**
 * READER_ERROR is included, so a reader that reports an error can still be disconnected.
 */
const CONNECTED_STATUSES = ['CONNECTING', 'CONNECTED', 'LISTENING', 'READING', 'READER_ERROR'];

/** Also true while the backend is trying to connect. */
const hasConnection = ({ device_status, error }: EventDevice) =>
  CONNECTED_STATUSES.includes(deviceCode(device_status)) || Boolean(error);

/** The groups are separated by dividers. */
export function deviceMenuActions(device: EventDevice, isDesktop: boolean): DeviceMenuAction[][] {
  // isReader is already false in a browser, so the rules built on it need no further test of the
  // run mode. isControllable also requires a finished configuration.
  const isReader = isLocalReader(device) && isDesktop;
  const isControllable = isReader && !isDeviceConfigPending(device);
  // Rules that do not apply leave false in their place, which keeps the order of the rest.
  // Configure depends on isReader alone, so an unconfigured reader can still be configured; it
  // needs process_passings to be exactly false and the reader not to be reading. Purge has no
  // condition, so the menu is never empty.
  const groups: (DeviceMenuAction | false)[][] = [
    [
      isReader && device.process_passings === false && !isDeviceReading(device) && 'configure',
      isControllable && 'connect',
      isControllable && hasConnection(device) && 'disconnect',
      isControllable && readerCan(device, 'sync') && 'sync',
      ((isControllable && readerCan(device, 'rewind')) || isCloudDevice(device)) && 'rewind',
    ],
    [(isReader || isCloudDevice(device) || isFileDevice(device)) && 'remove', 'purge'],
    [isControllable && 'spy'],
  ];
  // Empty groups are removed as well, since each group after the first gets a divider. A local
  // reader in a browser ends up with the single group purge.
  return groups
    .map((group) => group.filter((action) => action !== false))
    .filter((group) => group.length > 0);
}
