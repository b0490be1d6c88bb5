import type { Passing } from '../../renderer/domain/generated/records';
import { matchesSearch } from '../resolvers/search';
import { passingRecord } from '../storage/passingRecord';
import type { EventModel } from './eventModel';
import type { Page, PageWindow } from './lists';

interface PassingsPageOptions extends PageWindow {
  search?: string | null;
}

/** The event's passings in the order of storing, the last one first. */
export function passingsPage(
  { data }: EventModel,
  { search, offset, limit }: PassingsPageOptions,
): Page<Passing> & { receipt_count: number } {
  const isSought = matchesSearch(search);
  const from = offset ?? 0;
  const count = limit ?? data.passings.size;
  const items: Passing[] = [];
  let total_count = 0;
  for (const passing of data.newestPassings()) {
    if (!isSought(data.participants.get(passing.participant_token ?? '') ?? passing)) continue;
    if (total_count >= from && items.length < count) items.push(passingRecord(data, passing));
    total_count += 1;
    if (!search && items.length === count) break;
  }
  if (!search) total_count = data.passings.size;
  return { items, total_count, receipt_count: total_count, offset: from, limit: count };
}
