import type { ColumnFilterInput, Passing } from '../../renderer/domain/generated/records';
import { columnFilter } from '../../renderer/domain/contracts/columnFilter';
import { bibCloseness } from '../../renderer/domain/formats/searchText';
import type { Page, PageWindow } from '../readmodels/lists';
import { matchesSearch } from '../readmodels/search';
import { isLater, type EventStore } from '../storage/eventStore';
import type { StoredPassing } from '../storage/records';
import { passingRecord } from '../timing/passingRecord';
import { yieldToReadings } from '../yieldToReadings';

interface PassingsPageOptions extends PageWindow {
  checkpoint_token?: string | null;
  race_token?: string | null;
  search?: string | null;
  column_filter?: ColumnFilterInput | null;
  newest?: string | null;
}

/** The query then pauses, so that new readings are processed. */
const PASSINGS_PER_STEP = 10_000;

/** The page sorts live passings in the same order. */
export function newestFirst(a: StoredPassing, b: StoredPassing): number {
  if (a.timestamp === b.timestamp) return Number(b.passing_token) - Number(a.passing_token);
  return a.timestamp < b.timestamp ? 1 : -1;
}

export async function passingsPage(
  store: EventStore,
  { checkpoint_token, race_token, search, column_filter, newest, offset, limit }: PassingsPageOptions,
): Promise<Page<Passing> & { receipt_count: number; newest?: string }> {
  const matches = matchesSearch(search);
  const passesColumns = columnFilter(column_filter);
  const from = offset ?? 0;
  const end = from + (limit ?? Infinity);
  const byCloseness = [0, 1, 2].map(() => new LatestPassings(end));
  let total_count = 0;
  let checked = 0;
  const [newestStored] = store.newestPassings();
  // This query runs repeatedly during a race, so it copies no passings.
  for (const passing of store.newestPassings()) {
    if (++checked % PASSINGS_PER_STEP === 0) await yieldToReadings();
    // Reprocessing creates a copy of a passing, which belongs in the list like the original.
    if (newest && isLater(passing.copy_of ?? passing.passing_token, newest)) continue;
    if (checkpoint_token && passing.checkpoint_token !== checkpoint_token) continue;
    if (race_token && passing.race_token !== race_token) continue;
    const participant = store.participants.get(passing.participant_token ?? '');
    if (search && !matches(participant ?? passing)) continue;
    const { status, type, device_name = null } = passing;
    if (column_filter && !passesColumns(participant ?? {}, { status, type, device_name })) continue;
    total_count += 1;
    byCloseness[bibCloseness(participant ?? passing, search)]!.add(passing);
  }
  const items = byCloseness
    .reverse()
    .flatMap((latest) => latest.sorted())
    .slice(from, end)
    .map((passing) => passingRecord(store, passing));
  return {
    items,
    total_count,
    receipt_count: total_count,
    offset: from,
    limit: limit ?? total_count,
    newest: newest ?? newestStored?.passing_token,
  };
}

/** Passings are added roughly from newest to oldest, so most of them need only one comparison. */
class LatestPassings {
  readonly #count: number;
  #kept: StoredPassing[] = [];
  #earliest: StoredPassing | undefined;

  constructor(count: number) {
    this.#count = count;
  }

  add(passing: StoredPassing): void {
    if (this.#earliest && newestFirst(passing, this.#earliest) > 0) return;
    if (this.#kept.push(passing) <= 2 * this.#count) return;
    this.#kept = this.sorted();
    this.#earliest = this.#kept.at(-1);
  }

  sorted(): StoredPassing[] {
    return this.#kept.sort(newestFirst).slice(0, this.#count);
  }
}
