/*
 * Holds the state of the device list and the pure functions that change it. The backend's rows,
 * the passing statistics and the operator's pending additions and removals are stored separately,
 * and `mergeDevices` combines them for display. Reader messages go into the current rows at once.
 * During a load they are also collected and laid over the new list, so that a slow response cannot
 * undo them. `drelixUpdate` works apart from the reducer and compares one cloud device with its
 * reported status.
 */
import type { Device, DevicePassingsStatistics, DrelixStatus } from '../../domain/generated/records';

/**
 * Serves as both the type and the runtime filter of messages. A field that is not listed here,
 * such as `event_token`, never gets into a row.
 */
const TELEMETRY_FIELDS = [
  'device_status',
  'error',
  'missing_since',
  'current_file',
  'device_integrity',
  'reader_status',
  'antennas',
  'battery_percentage',
  'voltage',
  'charging',
  'has_internet',
  'start_mode',
  'temperature_celsius',
] as const;

/** Includes the data from the reader's messages, and the number of passings. */
export interface EventDevice extends Device {
  device_token: string;
  total_passings?: number | null;
  last_passing_timestamp?: string | null;
  device_integrity?: string | null;
  reader_status?: string | null;
  has_internet?: boolean | null;
  start_mode?: string | null;
  /** Just added, and not in the backend's list yet. */
  isOptimistic?: boolean;
}

type DeviceTelemetry = Pick<EventDevice, (typeof TELEMETRY_FIELDS)[number]>;

interface OptimisticMark {
  device_token: string;
  /**
   * In milliseconds, as returned by `Date.now()`. The polling deadline is counted from it.
   */
  optimisticStartedAt: number;
}

export interface DevicesState {
  read: 'loading' | 'done' | 'failed';
  /**
   * True from the first successful list on. No action sets it back.
   */
  resolved: boolean;
  /**
   * The rows of the last list, updated by messages but without the passing statistics.
   */
  devicesInfo: EventDevice[];
  devicesPassings: readonly DevicePassingsStatistics[];
  /** Messages that arrive while the list is loading. They may be newer than the response. */
  refreshTelemetry: Record<string, DeviceTelemetry>;
  optimisticDevices: (EventDevice & OptimisticMark)[];
  /**
   * Hides devices that the backend still lists. A mark is dropped when a list arrives without the
   * device.
   */
  optimisticRemovedDevices: OptimisticMark[];
}

/**
 * Starts as loading, so messages that arrive before the first response are collected as well.
 */
export const INITIAL_DEVICES_STATE: DevicesState = {
  read: 'loading',
  resolved: false,
  devicesInfo: [],
  devicesPassings: [],
  refreshTelemetry: {},
  optimisticDevices: [],
  optimisticRemovedDevices: [],
};

export type DevicesAction =
  | { type: 'RESET_REFRESH_TELEMETRY' }
  | { type: 'READ_FAILED' }
  | { type: 'SET_DEVICES_INFO'; devices: readonly Device[] }
  | { type: 'SET_DEVICES_PASSINGS'; statistics: readonly DevicePassingsStatistics[] }
  | { type: 'UPSERT_DEVICE_INFO'; device_token: string; telemetry: DeviceTelemetry }
  | { type: 'ADD_OPTIMISTIC_DEVICE'; device: EventDevice & OptimisticMark }
  | { type: 'ADD_OPTIMISTIC_REMOVED_DEVICE'; mark: OptimisticMark };

export function devicesReducer(state: DevicesState, action: DevicesAction): DevicesState {
  switch (action.type) {
    case 'RESET_REFRESH_TELEMETRY':
      return { ...state, read: 'loading', refreshTelemetry: {} };
    // Keeps the rows and `resolved`, so an earlier list remains visible.
    case 'READ_FAILED':
      return { ...state, read: 'failed' };
    case 'SET_DEVICES_INFO':
      return withList(state, action.devices);
    case 'SET_DEVICES_PASSINGS':
      return { ...state, devicesPassings: action.statistics };
    case 'UPSERT_DEVICE_INFO':
      return withTelemetry(state, action.device_token, action.telemetry);
    // A device is never pending in both lists: adding it cancels its removal, and the reverse.
    // Adding it twice replaces the first entry and its start time.
    case 'ADD_OPTIMISTIC_DEVICE':
      return {
        ...state,
        optimisticDevices: [...without(state.optimisticDevices, action.device), action.device],
        optimisticRemovedDevices: without(state.optimisticRemovedDevices, action.device),
      };
    case 'ADD_OPTIMISTIC_REMOVED_DEVICE':
      return {
        ...state,
        optimisticDevices: without(state.optimisticDevices, action.mark),
        optimisticRemovedDevices: [...without(state.optimisticRemovedDevices, action.mark), action.mark],
      };
  }
}

type Named = Pick<EventDevice, 'device_token'>;

const without = <Row extends Named>(rows: Row[], { device_token }: Named) =>
  rows.filter((row) => row.device_token !== device_token);

const includesDevice = (rows: Named[], { device_token }: Named) =>
  rows.some((row) => row.device_token === device_token);

function withList(state: DevicesState, devices: readonly Device[]): DevicesState {
  const devicesInfo = devices.map((device): EventDevice => {
    // Messages are matched by trimmed token, so the token is trimmed here too.
    const device_token = device.device_token?.trim() ?? '';
    // The status of a reader's units is only in the reader's messages, so it is copied from the old list.
    const { reader_status } = state.devicesInfo.find((old) => old.device_token === device_token) ?? {};
    // Later spreads win. If the response says CONNECTED but a message during the load said
    // READING, the row says READING.
    return { reader_status, ...device, device_token, ...state.refreshTelemetry[device_token] };
  });
  // An addition is settled once the list contains the device, and a removal once the list lacks
  // it. Everything else stays pending.
  return {
    ...state,
    read: 'done',
    resolved: true,
    devicesInfo,
    refreshTelemetry: {},
    optimisticDevices: state.optimisticDevices.filter((row) => !includesDevice(devicesInfo, row)),
    optimisticRemovedDevices: state.optimisticRemovedDevices.filter((mark) =>
      includesDevice(devicesInfo, mark),
    ),
  };
}

/** Fields that are missing in the message keep their values. Null clears a field. */
function withTelemetry(state: DevicesState, token: string, message: DeviceTelemetry): DevicesState {
  const present = TELEMETRY_FIELDS.filter((field) => message[field] !== undefined);
  const telemetry: DeviceTelemetry = Object.fromEntries(present.map((field) => [field, message[field]]));
  const { refreshTelemetry } = state;
  // A message for an unlisted device changes no row. During a load it is still collected, so it
  // takes effect if the new list contains the device.
  return {
    ...state,
    devicesInfo: state.devicesInfo.map((row) =>
      row.device_token === token ? { ...row, ...telemetry } : row,
    ),
    refreshTelemetry:
      state.read === 'loading'
        ? { ...refreshTelemetry, [token]: { ...refreshTelemetry[token], ...telemetry } }
        : refreshTelemetry,
  };
}

type Lists = Pick<
  DevicesState,
  'devicesInfo' | 'devicesPassings' | 'optimisticDevices' | 'optimisticRemovedDevices'
>;

export function mergeDevices(lists: Lists): EventDevice[] {
  const { devicesInfo, devicesPassings, optimisticDevices, optimisticRemovedDevices } = lists;
  // A device can be listed and added at once, for example when it is added again right after its
  // removal. The backend's row is then used, so that the token appears only once.
  return [...devicesInfo, ...optimisticDevices.filter((row) => !includesDevice(devicesInfo, row))]
    .filter((row) => !includesDevice(optimisticRemovedDevices, row))
    .map((row) => {
      // The polled counts replace those in the row. Without statistics the row is returned
      // unchanged.
      const statistics = devicesPassings.find(({ device_token }) => device_token === row.device_token);
      if (!statistics) return row;
      const { total_passings, last_passing_timestamp } = statistics;
      return { ...row, total_passings, last_passing_timestamp };
    });
}

/**
 * The order matters: a disconnected device is OFFLINE even if its start mode is on.
 */
function drelixStatusToDeviceStatus(status: DrelixStatus | null): string {
  if (!status) return 'NOT_AVAILABLE';
  if (!status.connected) return 'OFFLINE';
  return status.startMode ? 'READING' : 'ONLINE';
}

/**
 * Cuts off decimals, so 71.6 becomes 71. A missing value is parsed as the text "undefined" and
 * becomes null, while 0 stays 0.
 */
function wholeNumber(value: unknown): number | null {
  const number = Number.parseInt(String(value), 10);
  return Number.isNaN(number) ? null : number;
}

/**
 * Returns the changed fields of a cloud device, or null if there are none. `status` is null if the cloud does not
 * report the device.
 */
export function drelixUpdate(box: Device, status: DrelixStatus | null) {
  const update = {
    battery_percentage: wholeNumber(status?.batteryPercentage),
    temperature_celsius: wholeNumber(status?.cpuTemperature),
    device_status: drelixStatusToDeviceStatus(status),
  };
  const fields = Object.keys(update) as (keyof typeof update)[];
  // A field missing in the row counts as null, so it equals a value that was not reported. One
  // difference is enough to return all three fields.
  return fields.some((field) => (box[field] ?? null) !== update[field]) ? update : null;
}
