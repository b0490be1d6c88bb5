import { describe, expect, it } from 'vitest';
import { buildChartSlices, getPassingDeviceLabel, getPassingStatusLabel } from './passingCharts';
import {
  adjustPassingsSummary,
  classifyPassing,
  emptyPassingsSummary,
  getPassingSourceKey,
  summarizePassings,
} from './passingClassification';

it.each([
  [{ type: 'Floating', device_token: 'R1', checkpoint_token: 'c' }, 'FLOATING'],
  [{ device_token: 'manual' }, 'FLOATING'],
  [{ device_token: ' manual ', checkpoint_token: 'c' }, 'MANUAL'],
  [{ type: 'MANUAL' }, 'MANUAL'],
  [{ device_interface: 'CLOUD', device_token: 'R1' }, 'CLOUD'],
  [{ type: 'BACKUP_FILE' }, 'LOCAL'],
  [{ type: 'LOCAL', checkpoint_token: 'c' }, 'LOCAL'],
  [{ device_interface: 'tcpsocket' }, 'LOCAL'],
  [{ device_name: 'Reader 1', checkpoint_token: 'c' }, 'LOCAL'],
  [{ checkpoint_token: 'c' }, 'OTHER'],
  [{}, 'FLOATING'],
])('detects the source of the passing %j: %s', (passing, source) => {
  expect(getPassingSourceKey(passing)).toBe(source);
});

describe('passings summary', () => {
  const passings = [
    { device_name: 'Reader 1', status: ' valid ' },
    { device_name: 'reader 1 ', status: null },
    { device_token: 'r2', status: 'VALID' },
  ];

  it('counts passings by source, status and device', () => {
    expect(summarizePassings(passings)).toEqual({
      totalPassings: 3,
      sourceCounts: { LOCAL: 3 },
      statusCounts: { VALID: 2, UNKNOWN: 1 },
      deviceCounts: {
        'DEVICE:READER 1': { label: 'reader 1', value: 2 },
        'DEVICE:R2': { label: 'r2', value: 1 },
      },
    });
  });

  it('never counts below zero when passings are removed', () => {
    const summary = summarizePassings(passings);
    for (const passing of [...passings, ...passings])
      adjustPassingsSummary(summary, classifyPassing(passing), -1);
    expect(summary).toEqual(emptyPassingsSummary());
  });
});

describe('chart slices', () => {
  const slice = (label: string, value: number) => ({ id: label, label, value, color: '#fff' });

  it('merges several slices below 1% into "Other"', () => {
    const merged = buildChartSlices([slice('C', 5), slice('B', 5), slice('A', 990), slice('D', 0)]);
    expect(merged).toEqual([
      { ...slice('A', 990), percentage: 99 },
      {
        id: 'OTHER',
        label: 'Other',
        value: 10,
        color: '#999999',
        percentage: 1,
        tooltip: 'B: 5 (0.5%)\nC: 5 (0.5%)',
      },
    ]);
    expect(buildChartSlices([slice('B', 5), slice('A', 995)]).map(({ id }) => id)).toEqual(['A', 'B']);
    expect(buildChartSlices([])).toEqual([]);
  });

  it('creates readable labels for codes that have no translation', () => {
    const translate = (key: string) => (key === 'NO_RACE' ? 'NO RACE' : key);
    expect(getPassingStatusLabel(translate, 'VALIDATED_BY_USER')).toBe('Validated By User');
    expect(getPassingStatusLabel(translate, 'NO_RACE')).toBe('NO RACE');
    expect(getPassingDeviceLabel(translate, 'DEVICE:R2', ' ')).toBe('R2');
  });
});
