/*
 * Builds one page of a checkpoint's entries. It gathers them from the matching rows of the
 * selected races, counts them by status, then narrows, sorts and cuts them to the page.
 */
import type { CheckpointCrossingEntry } from '../../renderer/domain/results/checkpointProgress';
import { byBib } from '../../renderer/domain/results/resultRows';
import type { EventModel } from './eventModel';
import { pageOf, type PageWindow } from './lists';
import { closestBibFirst, matchesSearch } from './search';

export interface LookupOptions extends PageWindow {
  checkpoint_token: string;
  race_token?: string | null;
  /** One split of the checkpoint. If missing, all its splits are included. */
  row_id?: string | null;
  search?: string | null;
  status?: string | null;
}

/** Lists the participants who have crossed a checkpoint, and those still expected there. */
export function checkpointLookup({ races }: EventModel, options: LookupOptions) {
  const { checkpoint_token, race_token, row_id, search, status, ...window } = options;
  const selected = races
    .filter((race) => !race_token || race.token === race_token)
    .flatMap((race) =>
      race.checkpointRows
        .filter((row) => row.checkpointToken === checkpoint_token && (!row_id || row.id === row_id))
        .flatMap((row) => race.entriesOf(row)),
    );

  // Counted before the status and search filters, so the totals don't depend on either.
  const status_counts = { NOT_CROSSED: 0, CROSSED: 0, PARTIAL: 0, COMPLETE: 0 };
  for (const entry of selected) status_counts[entry.status] += 1;

  const matches = matchesSearch(search);
  // The race name joins the last name just for the search. The returned entries keep their own
  // names.
  const matching = selected.filter(
    (entry) =>
      (!status || entry.status === status) &&
      matches({ ...entry.participant, lastname: `${entry.participant.lastname} ${entry.raceName}` }),
  );
  const { items, ...page } = pageOf(closestBibFirst(matching.sort(latestCrossingFirst), search), window);
  return { entries: items, ...page, status_counts };
}

/**
 * A missing crossing counts as an empty text, which sorts below a timestamp and so comes last.
 * Equal times go by bib.
 */
function latestCrossingFirst(a: CheckpointCrossingEntry, b: CheckpointCrossingEntry): number {
  const [first, second] = [a.lastCrossingTimestamp ?? '', b.lastCrossingTimestamp ?? ''];
  return first === second ? byBib(a, b) : first < second ? 1 : -1;
}
