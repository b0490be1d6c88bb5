import type { Passing } from '../../renderer/domain/generated/records';
import type { Page, PageWindow } from '../readmodels/lists';
import { matchesSearch } from '../readmodels/search';
import type { EventStore } from '../storage/eventStore';
import { passingRecord } from '../timing/passingRecord';
import { letReadingsIn } from '../turns';

interface PassingsPageOptions extends PageWindow {
  checkpoint_token?: string | null;
  race_token?: string | null;
  search?: string | null;
}

/** So many passings are looked through in one go; new readings get their turn in between. */
const STEP = 10_000;

/** An event's passings in the order of storing, the last one first. */
export async function passingsPage(
  store: EventStore,
  { checkpoint_token, race_token, search, offset, limit }: PassingsPageOptions,
): Promise<Page<Passing> & { receipt_count: number }> {
  const isFiltered = Boolean(checkpoint_token || race_token || search);
  const isSought = matchesSearch(search);
  const from = offset ?? 0;
  const items: Passing[] = [];
  let found = 0;
  let seen = 0;
  // Asked again and again during a race: one walk without copies.
  for (const passing of store.newestPassings()) {
    if (!isFiltered && items.length === limit) break;
    if (++seen % STEP === 0) await letReadingsIn();
    if (checkpoint_token && passing.checkpoint_token !== checkpoint_token) continue;
    if (race_token && passing.race_token !== race_token) continue;
    if (!isSought(store.participants.get(passing.participant_token ?? '') ?? passing)) continue;
    found += 1;
    if (found > from && items.length < (limit ?? Infinity)) items.push(passingRecord(store, passing));
  }
  const total_count = isFiltered ? found : store.passings.size;
  return { items, total_count, receipt_count: total_count, offset: from, limit: limit ?? total_count };
}
