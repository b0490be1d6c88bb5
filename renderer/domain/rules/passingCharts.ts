import { decimalText } from '../formats/pageLocale';
import { DEVICE_TOKEN } from './domainConstants';
import type { EventPassingsSummary } from './passingClassification';

export type ChartSlice = {
  id: string;
  label: string;
  value: number;
  color: string;
  /** From 0 to 100. */
  percentage: number;
  tooltip?: string;
};

type Translate = (key: string) => string;
type Color = { main: string; light: string; dark: string };

export type PassingChartTheme = {
  palette: {
    primary: Color;
    secondary: Color;
    info: Color;
    success: Color;
    warning: Color;
    error: Color;
    text: { secondary: string };
    passingStatusColors: Record<string, string>;
    genderColors?: { female?: string; male?: string };
    rankColors?: { third?: string; fourth?: string };
    custom?: { accent?: string };
  };
};

const SOURCE_LABELS: Record<string, string> = {
  LOCAL: 'Local',
  CLOUD: 'Cloud',
  MANUAL: 'Manual',
  FLOATING: 'Floating',
};
const DEVICE_LABELS: Record<string, string> = {
  FLOATING: 'Floating',
  MANUAL: 'Manual',
  NO_DEVICE: 'No device',
};

function getPassingSourceLabel(translate: Translate, key: string): string {
  return translate(SOURCE_LABELS[key] ?? 'Other');
}

export function getPassingStatusLabel(translate: Translate, key: string): string {
  if (key === 'EOTR') return translate('Passing status EOTR');
  const label = translate(key);
  return label === key ? wordsOfCode(key) : label;
}

function wordsOfCode(code: string): string {
  return code
    .trim()
    .replaceAll('_', ' ')
    .toLowerCase()
    .replace(/(^|\s)\S/g, (initial) => initial.toUpperCase());
}

export function getPassingDeviceLabel(
  translate: Translate,
  key: string,
  storedLabel?: string | null,
): string {
  const label = DEVICE_LABELS[key];
  if (label) return translate(label);
  const name = storedLabel?.trim() || key.replace(/^DEVICE:/, '');
  return Object.hasOwn(DEVICE_TOKEN, name) ? translate(name) : name;
}

function getPassingSourceColor({ palette }: PassingChartTheme, key: string): string {
  if (key === 'LOCAL') return palette.primary.main;
  if (key === 'CLOUD') return palette.info.main;
  if (key === 'MANUAL') return palette.warning.main;
  return key === 'FLOATING' ? palette.secondary.main : palette.text.secondary;
}

function statusColor({ palette }: PassingChartTheme, key: string): string {
  return palette.passingStatusColors[key] ?? palette.passingStatusColors.default ?? palette.text.secondary;
}

function deviceColor({ palette }: PassingChartTheme, key: string, position: number): string {
  if (key === 'FLOATING') return palette.secondary.main;
  if (key === 'MANUAL') return palette.warning.main;
  if (key === 'NO_DEVICE') return palette.text.secondary;

  const cycle = [
    palette.primary.main,
    palette.secondary.main,
    palette.info.main,
    palette.success.main,
    palette.warning.main,
    palette.error.main,
    palette.genderColors?.female ?? palette.secondary.light,
    palette.genderColors?.male ?? palette.info.light,
    palette.rankColors?.third ?? palette.warning.dark,
    palette.rankColors?.fourth ?? palette.primary.dark,
    palette.custom?.accent ?? palette.secondary.dark,
  ].filter(Boolean);
  return cycle[position % cycle.length] ?? palette.text.secondary;
}

type PlainSlice = Omit<ChartSlice, 'percentage' | 'tooltip'>;

/**
 * Sorts the slices, largest first. If several slices are under 1 %, merges them into one slice with a tooltip that
 * lists them.
 */
export function buildChartSlices(
  slices: readonly PlainSlice[],
  { otherLabel = 'Other', otherColor = '#999999' }: { otherLabel?: string; otherColor?: string } = {},
): ChartSlice[] {
  const total = sumOfValues(slices);
  const sorted = slices
    .filter((slice) => slice.value > 0)
    .sort((first, second) => second.value - first.value || first.label.localeCompare(second.label))
    .map((slice) => ({ ...slice, percentage: (slice.value / total) * 100 }));

  const small = sorted.filter((slice) => slice.percentage < 1);
  if (small.length <= 1) return sorted;

  const value = sumOfValues(small);
  const merged = {
    id: 'OTHER',
    label: otherLabel,
    value,
    color: otherColor,
    percentage: (value / total) * 100,
    tooltip: small
      .map((slice) => `${slice.label}: ${slice.value} (${decimalText(slice.percentage, 1)}%)`)
      .join('\n'),
  };
  return [...sorted.filter((slice) => slice.percentage >= 1), merged];
}

function sumOfValues(slices: readonly PlainSlice[]): number {
  return slices.reduce((sum, slice) => sum + Math.max(0, slice.value), 0);
}

export function buildPassingCountSlices(chart: {
  counts: Record<string, number>;
  mode: 'source' | 'status';
  t: Translate;
  theme: PassingChartTheme;
}): ChartSlice[] {
  const { counts, mode, t, theme } = chart;
  const slices = Object.entries(counts).map(([key, value]) =>
    mode === 'source'
      ? { id: key, label: getPassingSourceLabel(t, key), value, color: getPassingSourceColor(theme, key) }
      : { id: key, label: getPassingStatusLabel(t, key), value, color: statusColor(theme, key) },
  );
  return buildChartSlices(slices, otherSlice(t, theme));
}

export function buildPassingDeviceSlices(chart: {
  counts: EventPassingsSummary['deviceCounts'];
  t: Translate;
  theme: PassingChartTheme;
}): ChartSlice[] {
  const { counts, t, theme } = chart;
  const slices = Object.entries(counts).map(([key, { label, value }], position) => ({
    id: key,
    label: getPassingDeviceLabel(t, key, label),
    value,
    color: deviceColor(theme, key, position),
  }));
  return buildChartSlices(slices, otherSlice(t, theme));
}

function otherSlice(t: Translate, theme: PassingChartTheme) {
  return { otherLabel: t('Other'), otherColor: theme.palette.text.secondary };
}
