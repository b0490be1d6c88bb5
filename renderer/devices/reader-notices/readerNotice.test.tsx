/*
 * Checks the text that readerNotices builds from device records: which devices get a notice, how
 * readers with the same problem are merged, and when an address is added to a name. The cases are
 * variations of one disconnected reader, so each shows the effect of the fields it changes.
 */
import i18next from 'i18next';
import { beforeEach, expect, test } from 'vitest';
import { addressesOfSameNamedReaders } from '../../domain/rules/deviceRecord';
import { renderInPage } from '../../testing/renderInPage';
import { readerNotices } from './readerNotice';

// The void operator makes the hook return undefined, because Vitest would call a returned function
// as a cleanup.
beforeEach(() => void renderInPage(null));

const checkpoints = [
  { value: 'F', label: 'Finish' },
  { value: 'H', label: 'Half' },
];
/**
 * The fraction in missing_since is there to be cut: the notice shows 10:41:07, not 10:41:07.250.
 */
const lost = {
  device_token: 'R62E3',
  device_name: 'Finish mat',
  device_interface: 'TCPSOCKET',
  device_status: 'DISCONNECTED',
  checkpoints: ['F'],
  error: 'The connection to the reader was lost.',
  missing_since: '2025-06-01T10:41:07.250',
};

test.each([
  [
    lost,
    'Finish mat (Finish): The connection to the reader was lost. Readings since 10:41:07 are fetched when the connection is back.',
  ],
  [
    {
      ...lost,
      device_status: 'STAND_BY',
      error: 'The reader is back, but it is not reading. TVK is starting it.',
    },
    'Finish mat (Finish): The reader is back, but it is not reading. TVK is starting it. Participants who have passed since 10:41:07 may be missing.',
  ],
  [{ ...lost, missing_since: null, checkpoints: null }, 'Finish mat: The connection to the reader was lost.'],
  [{ ...lost, device_status: 'READING', error: null }, undefined],
  [{ ...lost, device_interface: 'CLOUD' }, undefined],
])('shows a notice only if a local reader has a problem: %j', (device, notice) => {
  // A device without a problem gives an empty list, so its first element is undefined.
  expect(readerNotices([device], checkpoints, i18next.t)[0]).toBe(notice);
});

test('lists readers with the same problem on one line', () => {
  const earlier = '2025-06-01T10:40:59.000';
  const devices = [
    lost,
    { ...lost, device_token: 'H1', device_name: 'Mat', checkpoints: ['H'], missing_since: earlier },
    { ...lost, device_token: 'H2', device_name: 'Spare', checkpoints: [], error: 'antenna 2 is silent' },
  ];
  // The first two readers share the error and the outcome sentence, and the time is not part of
  // that comparison. They are merged although their times differ, and the earlier one, 10:40:59,
  // is shown. An empty checkpoint list leaves out the brackets after "Spare".
  expect(readerNotices(devices, checkpoints, i18next.t)).toEqual([
    'Finish mat (Finish), Mat (Half): The connection to the reader was lost. Readings since 10:40:59 are fetched when the connection is back.',
    expect.stringMatching(/^Spare: antenna 2 is silent/),
  ]);
});

test('adds the IP address to the names of readers that have the same name', () => {
  // With missing_since null, no sentence about missed readings follows, so the expected line ends
  // after the error.
  const reader = (device_token: string, device_name: string, ip_address: string) => ({
    ...lost,
    missing_since: null,
    device_token,
    device_name,
    ip_address,
    port: 10_000,
  });
  const devices = [
    reader('A', 'Drelix', '192.168.1.12'),
    reader('B', 'Drelix', '192.168.1.13'),
    reader('C', 'Zentro', '192.168.1.14'),
  ];
  // Two of the three readers are called "Drelix", so these two get an address and "Zentro" does
  // not.
  const addresses = addressesOfSameNamedReaders(devices);
  expect(readerNotices(devices, checkpoints, i18next.t, addresses)).toEqual([
    'Drelix 192.168.1.12:10000 (Finish), Drelix 192.168.1.13:10000 (Finish), Zentro (Finish): The connection to the reader was lost.',
  ]);
});
