import type { StoredPassing } from '../storage/records';

type CountedFields = Pick<
  StoredPassing,
  'device_token' | 'device_name' | 'device_interface' | 'type' | 'checkpoint_token' | 'status'
>;

export interface SummaryRow extends CountedFields {
  count: number;
}

export class SummaryCounts {
  readonly #rows = new Map<string, SummaryRow>();

  get rows(): SummaryRow[] {
    return [...this.#rows.values()].filter(({ count }) => count > 0);
  }

  replace(old: CountedFields | undefined, next: CountedFields | undefined): void {
    if (old) this.#rowOf(old).count -= 1;
    if (next) this.#rowOf(next).count += 1;
  }

  #rowOf({ device_token, device_name, device_interface, type, checkpoint_token, status }: CountedFields) {
    const key = `${device_token} ${device_name} ${device_interface} ${type} ${checkpoint_token} ${status}`;
    let row = this.#rows.get(key);
    if (!row) {
      row = { count: 0, device_token, device_name, type, device_interface, checkpoint_token, status };
      this.#rows.set(key, row);
    }
    return row;
  }
}
