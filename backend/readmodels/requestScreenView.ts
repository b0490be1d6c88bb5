import type { EventScreen } from '../../renderer/domain/generated/records';
import { UNCHANGED } from '../../renderer/domain/results/screenViews';
import type { EventStore } from '../storage/eventStore';
import type { QueryResult } from './messages';
import type { ReadModels } from './readModels';

const MAX_IDLE_MS = 60_000;

const cachedViews = new WeakMap<ReadModels, Map<string, CachedView>>();

/** Returns a screen's view as a JSON string, or `UNCHANGED` if the display already has the current version. */
export async function requestScreenView(
  readModels: ReadModels,
  store: EventStore,
  screen: EventScreen,
  knownVersion?: string | null,
): Promise<string> {
  const views = cachedViews.get(readModels) ?? new Map<string, CachedView>();
  cachedViews.set(readModels, views);
  const key = `${store.token} ${screen.screen_token}`;
  const view = views.get(key) ?? new CachedView();
  views.set(key, view);
  view.requestedAt = performance.now();
  for (const [other, { requestedAt }] of views)
    if (view.requestedAt - requestedAt > MAX_IDLE_MS) views.delete(other);

  if (view.revision !== store.revision) {
    await view.refresh((knownVersion) =>
      readModels.queryWithRevision(store, 'screenView', {
        screen,
        ageGroupNames: ageGroupNamesOf(store),
        knownVersion,
      }),
    );
  }
  return view.version === knownVersion ? UNCHANGED : view.text;
}

type RequestView = (knownVersion: string | undefined) => Promise<QueryResult>;

/**
 * The view of a large race takes megabytes, and hundreds of displays may request it at once. They all share this copy.
 */
class CachedView {
  requestedAt = 0;
  text = '';
  version: string | undefined;
  revision: number | undefined;
  #last: Promise<void> = Promise.resolve();
  /** The next refresh, if it has not started yet. Further requests share it. */
  #next: Promise<void> | null = null;
  /** The latest request, which has the screen's current settings. */
  #request: RequestView | undefined;

  refresh(request: RequestView): Promise<void> {
    this.#request = request;
    this.#next ??= this.#last = this.#last
      .catch(() => undefined)
      .then(async () => {
        this.#next = null;
        const { answer, revision } = await this.#request!(this.version);
        this.revision = revision;
        if (answer === UNCHANGED) return;
        this.text = answer;
        this.version = /^{"version":"(\w+)"/.exec(answer)?.[1];
      });
    return this.#next;
  }
}

export function requestScreenSnapshot(
  readModels: ReadModels,
  store: EventStore,
  screen: EventScreen,
): Promise<string> {
  return readModels.query(store, 'screenSnapshot', { screen, ageGroupNames: ageGroupNamesOf(store) });
}

const ageGroupNamesOf = ({ ageGroups }: EventStore) =>
  [...ageGroups.values()].map(({ code, label }) => [code, label ?? ''] as const);
