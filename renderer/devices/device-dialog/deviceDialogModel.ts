/*
 * Converts a device into the form that the dialog edits, checks that form, and builds the input
 * sent on saving. `initDeviceForm` starts the cycle, `validateDeviceForm` returns messages by
 * field name, and the input builders expect a form without problems. The functions keep no state;
 * the dialog's hook holds the form and the problems between calls.
 */
import type { Device } from '../../domain/generated/records';
import type { DeviceCatalogEntry } from '../../domain/rules/deviceCatalog';
import { MAX_PORT, isDeviceConfigPending, LLRP_MODEL, readIpAddress } from '../../domain/rules/deviceRecord';

/** A new device from the catalogue or the company's cloud devices, or an existing device whose settings are edited. */
export type DeviceToAdd = Device &
  Partial<Pick<DeviceCatalogEntry, 'device_beta' | 'default_ip_address' | 'default_port'>>;

export const OTHER_READER = 'Other';

/**
 * The value looks like `Zebra::FX9600`. `initDeviceForm` builds the same string to recognise a
 * saved reader, so the two formats must stay equal.
 */
const readerModel = (brand: string, model: string) => ({
  value: `${brand}::${model}`,
  label: `${brand} ${model}`,
  brand,
  model,
});

export const LLRP_READER_MODELS = [
  readerModel('Impinj', 'R420'),
  readerModel('Impinj', 'R220'),
  readerModel('Impinj', 'R700'),
  readerModel('Zebra', 'FX9600'),
  { value: OTHER_READER, label: OTHER_READER, brand: '', model: '' },
];

export interface DeviceForm {
  /**
   * While true, address and port are not validated, and a reader is sent with null for both.
   */
  isPending: boolean;
  ipAddress: string;
  /**
   * Numbers are kept as typed, so unfinished input survives until it is checked on saving.
   */
  port: string;
  bounce: string;
  llrpReader: string;
  llrpReaderOther: string;
  llrpAntennas: string;
  llrpMuxTimeMs: string;
  checkpoints: string[];
}

/**
 * A key is present only for a field with a problem. The inputs test for the key itself, so an
 * entry holding undefined would still mark its field as wrong.
 */
export type DeviceProblems = Partial<Record<keyof DeviceForm, string>>;

const collapseSpaces = (text: string | null | undefined) => (text ?? '').trim().replace(/\s+/g, ' ');
/**
 * NaN fails both comparisons, so text that is not a number counts as out of range.
 */
const isBetween = (value: number, min: number, max: number) => value >= min && value <= max;

export const isLlrp = (device: DeviceToAdd) => device.device_model === LLRP_MODEL;

/**
 * A brand and model found in the list select that entry. `Acme` with `X1` is not listed, so the
 * choice becomes `OTHER_READER` with the text `Acme X1`; if both are blank, the select stays
 * empty. The pending check receives the address and port after defaults are applied.
 */
export function initDeviceForm(device: DeviceToAdd, isLocal: boolean): DeviceForm {
  // `||` lets a blank address fall back to the default, while `??` on the port replaces only null
  // or undefined.
  const ip_address = device.ip_address?.trim() || device.default_ip_address || '';
  const port = device.port ?? device.default_port;
  const [brand, model] = [collapseSpaces(device.device_brand), collapseSpaces(device.reader_model)];
  const known = LLRP_READER_MODELS.find((reader) => reader.value === `${brand}::${model}`);
  const llrpReaderOther = known ? '' : collapseSpaces(`${brand} ${model}`);
  return {
    isPending: isLocal && isDeviceConfigPending({ ...device, ip_address, port }),
    ipAddress: ip_address,
    port: String(port ?? ''),
    bounce: String(device.bounce_time ?? 10),
    llrpReader: known?.value ?? (llrpReaderOther && OTHER_READER),
    llrpReaderOther,
    llrpAntennas: device.llrp_antennas?.join(',') || '0',
    llrpMuxTimeMs: String(device.llrp_antenna_mux_ms ?? 100),
    checkpoints: device.checkpoints ?? [],
  };
}

/** Returns the sorted ports, or null if the text is invalid. Port 0 means all antennas. */
export function parseAntennaPorts(text: string): number[] | null {
  // Empty parts are dropped, so `4, 1,,4` leaves 4, 1 and 4, which become [1, 4] below.
  const parts = text.split(',').map(collapseSpaces).filter(Boolean);
  if (parts.length === 0 || !parts.every((part) => /^\d+$/.test(part))) return null;
  const ports = [...new Set(parts.map(Number))].sort((a, b) => a - b);
  // After sorting, 0 can only come first. It already covers all antennas, so a list such as `0,3`
  // is rejected.
  return ports[0] === 0 && ports.length > 1 ? null : ports;
}

/**
 * Invalid text gives false, so the mux time is still checked while the antenna list is wrong.
 */
export const usesAllAntennas = (form: DeviceForm) => parseAntennaPorts(form.llrpAntennas)?.[0] === 0;

function llrpProblems(form: DeviceForm): DeviceProblems {
  const problems: DeviceProblems = {};
  if (!form.llrpReader) problems.llrpReader = 'Reader brand and model is required';
  if (form.llrpReader === OTHER_READER && !collapseSpaces(form.llrpReaderOther)) {
    problems.llrpReaderOther = 'Reader brand and model is required';
  }
  if (!parseAntennaPorts(form.llrpAntennas)) {
    problems.llrpAntennas = 'Use 0 or comma-separated antenna ports, for example 1,2';
  }
  // Parsed as in `toReaderInput`, so the number checked is the number sent.
  if (!usesAllAntennas(form) && !isBetween(Number.parseInt(form.llrpMuxTimeMs, 10), 1, 60_000)) {
    problems.llrpMuxTimeMs = 'Mux time must be between 1 and 60000 milliseconds';
  }
  return problems;
}

/**
 * An empty result means the form may be saved. LLRP settings are checked even while the address is
 * pending.
 */
export function validateDeviceForm(form: DeviceForm, device: DeviceToAdd, isLocal: boolean): DeviceProblems {
  const problems = isLlrp(device) ? llrpProblems(form) : {};
  if (isLocal && !form.isPending) {
    if (!readIpAddress(form.ipAddress.trim())) problems.ipAddress = 'Invalid Ip address format';
    // The digit test is needed because `Number` would also accept `1e3` as 1000.
    const isPort = /^\d+$/.test(form.port.trim()) && isBetween(Number(form.port), 1, MAX_PORT);
    if (!isPort) problems.port = 'Invalid port number';
  }
  // Empty text counts as 0 and is rejected like any value below 1.
  if (!isBetween(Number(form.bounce), 1, 3600))
    problems.bounce = 'Bounce time must be between 1 and 3600 seconds';
  if (form.checkpoints.length === 0)
    problems.checkpoints = 'The device should have at least one assigned checkpoint';
  return problems;
}

/**
 * Drops the messages of edited fields without checking the new values; that waits for the next
 * save.
 */
export function remainingProblems(problems: DeviceProblems, changes: Partial<DeviceForm>): DeviceProblems {
  const solved = Object.keys(changes);
  // The switch decides whether address and port are needed, so their old messages no longer apply.
  if ('isPending' in changes) solved.push('ipAddress', 'port');
  return Object.fromEntries(Object.entries(problems).filter(([field]) => !solved.includes(field)));
}

function resolveLlrpReader({ llrpReader, llrpReaderOther }: DeviceForm) {
  const custom = collapseSpaces(llrpReaderOther);
  if (llrpReader === OTHER_READER) return { device_brand: '', reader_model: custom, device_name: custom };
  // Relies on validation: an empty choice matches no model, and the destructuring would throw.
  const { brand, model, label } = LLRP_READER_MODELS.find(({ value }) => value === llrpReader)!;
  return { device_brand: brand, reader_model: model, device_name: label };
}

/** The form must be valid. */
export function toDeviceInput(form: DeviceForm, device: DeviceToAdd) {
  // Fields are picked by name, which keeps catalogue extras such as `default_port` out of the
  // input.
  const { device_name, device_model, device_type, device_interface } = device;
  return {
    device_name,
    device_model,
    device_type,
    device_interface,
    device_status: form.isPending ? 'CONFIG_PENDING' : 'NOT_SET',
    checkpoints: form.checkpoints,
    bounce_time: Number(form.bounce),
    backup: false,
    show_notifications: false,
    show_crossagain_notifications: false,
  };
}

/**
 * The form must be valid. The LLRP part is spread after the shared input so that its `device_name`
 * wins: `LLRP Reader` becomes `Zebra FX9600`.
 */
export function toReaderInput(form: DeviceForm, device: DeviceToAdd, isEditing: boolean) {
  const { isPending } = form;
  return {
    ...toDeviceInput(form, device),
    ip_address: isPending ? null : form.ipAddress.trim(),
    port: isPending ? null : Number(form.port),
    ...(!isEditing && !isPending && { process_passings: true }),
    ...(isLlrp(device) && {
      ...resolveLlrpReader(form),
      llrp_antennas: parseAntennaPorts(form.llrpAntennas),
      llrp_antenna_mux_ms: usesAllAntennas(form) ? null : Number.parseInt(form.llrpMuxTimeMs, 10),
    }),
  };
}
