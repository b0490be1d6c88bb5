/*
 * Serves pages of an event's passings, with or without a search. Both ways walk the store from the
 * newest passing, cut out the requested window and convert only that window's passings to records.
 * A search must walk the whole store to know its total, while plain paging stops early.
 */
import type { Passing } from '../../renderer/domain/generated/records';
import { matchesSearch } from '../resolvers/search';
import type { EventStore } from '../storage/eventStore';
import { passingRecord } from '../storage/passingRecord';
import type { StoredPassing } from '../storage/records';
import { pageOf, type Page, type PageWindow } from './lists';

interface PassingsPageOptions extends PageWindow {
  search?: string | null;
}

/** So many passings are searched in one go; new readings get their turn in between. */
const SEARCH_STEP = 5000;

/** The event's passings in the order of storing, the last one first. */
export async function passingsPage(
  store: EventStore,
  { search, ...window }: PassingsPageOptions,
): Promise<Page<Passing> & { receipt_count: number }> {
  // The unsearched list ends at the window, so its length is no total; the store's size replaces
  // it.
  const { items, ...page } = search
    ? pageOf(await searchedPassings(store, search), window)
    : { ...pageOf(newestPassings(store, window), window), total_count: store.passings.size };
  return {
    ...page,
    receipt_count: page.total_count,
    items: items.map((passing) => passingRecord(store, passing)),
  };
}

function newestPassings(store: EventStore, { offset, limit }: PageWindow): StoredPassing[] {
  const passings: StoredPassing[] = [];
  // Offset 20 and limit 10 stop the loop after 30 passings. Without a limit, everything is read.
  const end = (offset ?? 0) + (limit ?? Infinity);
  for (const passing of store.newestPassings()) if (passings.push(passing) >= end) break;
  return passings;
}

async function searchedPassings(store: EventStore, search: string): Promise<StoredPassing[]> {
  const isSought = matchesSearch(search);
  const found: StoredPassing[] = [];
  let count = 0;
  for (const passing of store.newestPassings()) {
    // The search looks at the participant's record, and at the passing itself if no participant is
    // found.
    if (isSought(store.participants.get(passing.participant_token ?? '') ?? passing)) found.push(passing);
    count += 1;
    if (count % SEARCH_STEP === 0) await new Promise((resolve) => setImmediate(resolve));
  }
  return found;
}
