/*
 * Checks the form model without rendering anything: antenna parsing, validation, and conversion
 * between forms and reader inputs in both directions. Devices come from the local catalogue, so
 * the tests also depend on its entries. Validation and round-trip cases start from one shared form
 * and override a few fields.
 */
import { expect, test } from 'vitest';
import { LOCAL_DEVICE_CATALOG } from '../../domain/rules/deviceCatalog';
import {
  initDeviceForm,
  parseAntennaPorts,
  toReaderInput,
  validateDeviceForm,
  type DeviceForm,
} from './deviceDialogModel';

/**
 * The `!` hides a missing entry from the type checker, so a renamed catalogue device shows up as
 * an error further on.
 */
const entry = (name: string) => LOCAL_DEVICE_CATALOG.find(({ device_name }) => device_name === name)!;
const llrp = entry('LLRP Reader');
const filled: DeviceForm = {
  ...initDeviceForm(llrp, true),
  isPending: false,
  ipAddress: ' 010.000.001.001 ',
  llrpReader: 'Zebra::FX9600',
  checkpoints: ['F'],
};

// The second case covers spaces, an empty part, a duplicate and numeric order; sorted as text, 10
// would come before 2.
test.each([
  ['0', [0]],
  ['10, 2,,2', [2, 10]],
  ['0,1', null],
  ['-1', null],
  ['1.5', null],
  [' , ', null],
])('parses a list of antenna ports: "%s"', (text, ports) => {
  expect(parseAntennaPorts(text)).toEqual(ports);
});

// Names are compared in order, so each list must follow the order in which the validator adds
// problems. In the first case the bad mux time is ignored because the antennas are still `0`.
test.each<[Partial<DeviceForm>, string[]]>([
  [{ port: '65535', llrpMuxTimeMs: 'unused' }, []],
  [{ ipAddress: '256.1.1.1', port: '65536' }, ['ipAddress', 'port']],
  [{ ipAddress: '10.0.0', port: '0', isPending: true }, []],
  [{ bounce: 'ten', checkpoints: [] }, ['bounce', 'checkpoints']],
  [{ llrpReader: '', llrpAntennas: '1,2', llrpMuxTimeMs: '60001' }, ['llrpReader', 'llrpMuxTimeMs']],
  [{ llrpReader: 'Other', llrpReaderOther: '  ', llrpAntennas: '0,1' }, ['llrpReaderOther', 'llrpAntennas']],
])('reports an error for each invalid field: %j → %j', (changes, fields) => {
  expect(Object.keys(validateDeviceForm({ ...filled, ...changes }, llrp, true))).toEqual(fields);
});

test('marks a reader as pending if it has no address', () => {
  const drelix = entry('Drelix');
  const form = initDeviceForm(drelix, true);
  expect(initDeviceForm(entry('MYLAPS Toolkit'), true).isPending).toBe(false);
  const pending = toReaderInput(form, drelix, false);
  expect(pending).toMatchObject({ device_status: 'CONFIG_PENDING', ip_address: null, port: null });
  expect(pending).not.toHaveProperty('process_passings');

  const addressed = { ...form, isPending: false, ipAddress: '192.168.1.50', port: '10000' };
  expect(toReaderInput(addressed, drelix, false)).toMatchObject({
    device_status: 'NOT_SET',
    port: 10_000,
    process_passings: true,
  });
  expect(toReaderInput(addressed, drelix, true)).not.toHaveProperty('process_passings');
});

// With `Other`, the custom name returns through `reader_model`, since the brand is sent empty.
// With antennas at 0, the mux time is sent as null and comes back as the default 100.
test.each<[Partial<DeviceForm>, object]>([
  [{}, { device_name: 'Zebra FX9600', llrp_antennas: [0], llrp_antenna_mux_ms: null }],
  [
    { llrpReader: 'Other', llrpReaderOther: 'Acme X1', llrpAntennas: '1,2', llrpMuxTimeMs: '150' },
    { device_name: 'Acme X1', device_brand: '', llrp_antennas: [1, 2], llrp_antenna_mux_ms: 150 },
  ],
])('fills the form with the settings of a saved LLRP reader: %j', (changes, sent) => {
  // The padded address is replaced because it is trimmed when saved and would not compare equal.
  const form = { ...filled, ipAddress: '10.0.1.1', ...changes };
  const saved = toReaderInput(form, llrp, false);
  expect(saved).toMatchObject(sent);
  expect(initDeviceForm(saved, true)).toEqual(form);
});
