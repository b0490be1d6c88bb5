import type { Passing } from '../generated/records';

type ClassifiedPassing = Passing & { passing_type?: string | null; source?: string | null };

export type PassingSource = 'FLOATING' | 'MANUAL' | 'CLOUD' | 'LOCAL' | 'OTHER';

export type PassingClassification = {
  sourceKey: PassingSource;
  statusKey: string;
  deviceKey: string;
  deviceLabel: string;
};

/** Categories without passings are omitted. */
export type EventPassingsSummary = {
  totalPassings: number;
  sourceCounts: Record<string, number>;
  statusCounts: Record<string, number>;
  deviceCounts: Record<string, { label: string; value: number }>;
};

function normalizeKeyText(value: unknown): string {
  return String(value ?? '')
    .trim()
    .toUpperCase();
}

const LOCAL_INTERFACES = ['LOCAL', 'TCPSOCKET', 'FILE'];

export function getPassingSourceKey(passing: ClassifiedPassing): PassingSource {
  const type = normalizeKeyText(passing.type ?? passing.passing_type ?? passing.source);
  const device = normalizeKeyText(passing.device_token);
  const deviceInterface = normalizeKeyText(passing.device_interface);
  const hasCheckpoint = normalizeKeyText(passing.checkpoint_token) !== '';

  if (type.includes('FLOAT')) return 'FLOATING';
  if (device === 'MANUAL' && !hasCheckpoint) return 'FLOATING';
  if (device === 'MANUAL' || type.includes('MANUAL')) return 'MANUAL';
  if (type.includes('CLOUD') || deviceInterface === 'CLOUD') return 'CLOUD';
  if (type.includes('LOCAL') || type.includes('BACKUP')) return 'LOCAL';
  if (LOCAL_INTERFACES.includes(deviceInterface) || device || normalizeKeyText(passing.device_name))
    return 'LOCAL';
  return hasCheckpoint ? 'OTHER' : 'FLOATING';
}

function getPassingStatusKey(passing: ClassifiedPassing): string {
  return normalizeKeyText(passing.status) || 'UNKNOWN';
}

function getPassingDeviceKey(
  passing: ClassifiedPassing,
  source: PassingSource,
): { key: string; label: string } {
  if (source === 'FLOATING') return { key: 'FLOATING', label: 'Floating' };
  if (source === 'MANUAL') return { key: 'MANUAL', label: 'Manual' };

  const label = passing.device_name?.trim() || passing.device_token?.trim();
  return label ? { key: `DEVICE:${label.toUpperCase()}`, label } : { key: 'NO_DEVICE', label: 'No device' };
}

export function classifyPassing(passing: ClassifiedPassing | null | undefined): PassingClassification | null {
  if (typeof passing !== 'object' || passing === null) return null;
  const sourceKey = getPassingSourceKey(passing);
  const device = getPassingDeviceKey(passing, sourceKey);
  return {
    sourceKey,
    statusKey: getPassingStatusKey(passing),
    deviceKey: device.key,
    deviceLabel: device.label,
  };
}

export function isSameClassification(
  first: PassingClassification | null,
  second: PassingClassification | null,
): boolean {
  if (first === null || second === null) return first === second;
  return (
    first.sourceKey === second.sourceKey &&
    first.statusKey === second.statusKey &&
    first.deviceKey === second.deviceKey &&
    first.deviceLabel === second.deviceLabel
  );
}

export function emptyPassingsSummary(): EventPassingsSummary {
  return { totalPassings: 0, sourceCounts: {}, statusCounts: {}, deviceCounts: {} };
}

export function copyPassingsSummary(summary: Partial<EventPassingsSummary>): EventPassingsSummary {
  return structuredClone({ ...emptyPassingsSummary(), ...summary });
}

/** Adds (+1) or removes (-1) a passing. Changes the summary in place. */
export function adjustPassingsSummary(
  summary: EventPassingsSummary,
  classification: PassingClassification | null,
  delta: number,
): void {
  if (!classification || delta === 0) return;
  const { sourceKey, statusKey, deviceKey, deviceLabel } = classification;

  summary.totalPassings = Math.max(0, summary.totalPassings + delta);
  adjustCount(summary.sourceCounts, sourceKey, delta);
  adjustCount(summary.statusCounts, statusKey, delta);

  const device = summary.deviceCounts[deviceKey];
  const value = (device?.value ?? 0) + delta;
  if (value > 0) summary.deviceCounts[deviceKey] = { label: deviceLabel || device?.label || '', value };
  else delete summary.deviceCounts[deviceKey];
}

function adjustCount(counts: Record<string, number>, key: string, delta: number): void {
  const count = (counts[key] ?? 0) + delta;
  if (count > 0) counts[key] = count;
  else delete counts[key];
}

export function summarizePassings(passings: readonly Passing[]): EventPassingsSummary {
  const summary = emptyPassingsSummary();
  for (const passing of passings) adjustPassingsSummary(summary, classifyPassing(passing), 1);
  return summary;
}
