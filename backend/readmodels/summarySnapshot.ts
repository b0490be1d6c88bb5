import type { StoredPassing } from '../storage/records';
import type { EventData } from './eventModel';

/** Passings that differ in nothing that the event's counters show. */
interface SummaryRow extends Pick<
  StoredPassing,
  'device_token' | 'device_name' | 'device_interface' | 'type' | 'checkpoint_token' | 'status'
> {
  count: number;
}

function summaryRows(data: EventData): SummaryRow[] {
  const rows = new Map<string, SummaryRow>();
  for (const passing of data.passings.values()) {
    const { device_token, device_name, device_interface, type, checkpoint_token, status } = passing;
    const key = `${device_token} ${device_name} ${device_interface} ${type} ${checkpoint_token} ${status}`;
    const row = rows.get(key);
    if (row) row.count += 1;
    else
      rows.set(key, {
        count: 1,
        device_token,
        device_name,
        type,
        device_interface,
        checkpoint_token,
        status,
      });
  }
  return [...rows.values()];
}

/** The event's passings as counters; pages take it for newer by its revision. */
export function summarySnapshot(data: EventData) {
  return {
    protocol: 1,
    view: 'RAW',
    event_token: data.token,
    source_id: sourceIdOf(data),
    revision: data.revision,
    ready: true,
    rows: summaryRows(data),
  };
}

/** A page never goes back to a source that it saw replaced: an event has one for its whole life. */
export const sourceIdOf = (data: EventData): string => data.token;
