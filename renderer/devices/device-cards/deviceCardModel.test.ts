/*
 * Checks the rules of deviceCardModel with plain device records, without rendering anything.
 * Tables of cases cover the main button, the menu, the status line and the power chip for several
 * models and states. Small factories supply a fully configured reader and a cloud device, so each
 * case states only what differs.
 */
import type { TFunction } from 'i18next';
import { expect, test } from 'vitest';
import type { EventDevice } from '../provider/devicesState';
import { detailLine, deviceMenuActions, mainAction, powerChip, statusChip } from './deviceCardModel';

/**
 * Returns the key itself, so the expected texts below are translation keys and not English
 * wording.
 */
const t = ((key: string) => key) as TFunction;
/**
 * The defaults describe a reader that has its address and processes passings. The overrides are
 * spread last, so a case can also remove a value, for example with port: null.
 */
const reader = (device_model: string, more: Partial<EventDevice> = {}): EventDevice => ({
  device_token: 'R1',
  device_interface: 'TCPSOCKET',
  device_model,
  ip_address: '10.0.0.1',
  port: 23,
  process_passings: true,
  ...more,
});
const box = {
  device_token: 'C1',
  device_interface: 'CLOUD',
  device_model: 'Drelix ONE',
  device_serial_number: 'S1',
};

// Each row holds a name, a device, the expected main button and the menu actions in order. The
// status ' playing' has a leading space and lower case on purpose of the case: it still counts as
// reading, so the button is stop and configure is missing although processing is off. The
// reconnecting reader is DISCONNECTED, yet its error keeps disconnect in the menu.
test.each<[string, EventDevice, string | null, string]>([
  ['a local reader', reader('Drelix ONE'), 'start', 'connect sync rewind remove purge spy'],
  [
    'a reader without a port',
    reader('Drelix ONE', { port: null, process_passings: false }),
    'configure',
    'configure remove purge',
  ],
  [
    'a reader that is reading',
    reader('Zentro 5', { device_status: ' playing', process_passings: false }),
    'stop',
    'connect sync remove purge spy',
  ],
  [
    'a reader that does not process passings',
    reader('LLRP Reader', { process_passings: false }),
    'start',
    'configure connect remove purge spy',
  ],
  [
    'a reader that TVK is reconnecting',
    reader('LLRP Reader', { device_status: 'DISCONNECTED', error: 'The connection to the reader was lost.' }),
    'start',
    'connect disconnect remove purge spy',
  ],
  ['a device with two readers', reader('Feibot F800'), 'start', 'connect sync remove purge spy'],
  ['a reader that cannot be stopped', reader('Westhold IDEC'), null, 'connect rewind remove purge spy'],
  ['a cloud device', box, 'start', 'rewind remove purge'],
  ['a cloud device that was just added', { ...box, isOptimistic: true }, null, 'rewind remove purge'],
  ['a backup file', { device_token: 'F1', device_interface: 'FILE' }, null, 'remove purge'],
])('offers only the actions that are possible for %s', (_name, device, button, menu) => {
  // The value true stands for the desktop application. Flattening drops the group boundaries, so
  // these rows check the order of the actions but not the dividers.
  expect(mainAction(device, true)).toBe(button);
  expect(deviceMenuActions(device, true).flat().join(' ')).toBe(menu);
});

test('does not let a web browser control a local reader', () => {
  expect(mainAction(reader('Drelix ONE'), false)).toBeNull();
  expect(deviceMenuActions(reader('Drelix ONE'), false)).toEqual([['purge']]);
});

// A missing port outranks the reported READING. PLAYING has no entry in the display table and
// gives Unknown_Status, while lower-case stop still finds STOP.
test.each<[Partial<EventDevice>, string, string]>([
  [{ port: null, device_status: 'READING' }, 'Configuration pending', 'Configuration pending'],
  [
    { llrp_antennas: [0], device_status: 'PLAYING' },
    'Unknown_Status',
    '10.0.0.1:23  •  Antenna ports: Auto  •  Mux time: Reader managed',
  ],
  [
    { llrp_antennas: [1, 2], llrp_antenna_mux_ms: 150, device_status: 'stop' },
    'Stand By',
    '10.0.0.1:23  •  Antenna ports: 1,2  •  Mux time: 150 ms',
  ],
])('shows the status and connection details of a reader: %j', (more, status, details) => {
  expect(statusChip(reader('LLRP Reader', more))?.label).toBe(status);
  expect(detailLine(reader('LLRP Reader', more), t)).toBe(details);
});

// The voltage is 23.46 in each case, shown as 23.5V and coloured warning because it lies between
// 23 and 24. The last row shows that the colour uses the unrounded level: 49.6 reads 50% but stays
// below the limit of 50.
test.each<[string, number | null, string, string]>([
  ['Ultra RFID Timing', null, '23.5V', 'warning'],
  ['Ultra RFID Timing', 75, '75%', 'success'],
  ['Zentro 5', null, 'N/A', 'error'],
  ['Zentro 5', 49.6, '50%', 'warning'],
])(
  'shows the battery level, or the voltage if the battery level is unknown: %s, %s',
  (model, battery_percentage, label, color) => {
    expect(powerChip(reader(model, { battery_percentage, voltage: 23.46 }), t)).toMatchObject({
      label,
      color,
    });
  },
);
