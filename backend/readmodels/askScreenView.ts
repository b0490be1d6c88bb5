import type { EventScreen } from '../../renderer/domain/generated/records';
import { UNCHANGED } from '../../renderer/domain/results/screenViews';
import type { EventStore } from '../storage/eventStore';
import type { Answer } from './messages';
import type { ReadModels } from './readModels';

/** Views that no display has requested for this long are dropped. */
const MAX_IDLE_MS = 60_000;

const cachedViews = new WeakMap<ReadModels, Map<string, CachedView>>();

/**
 * Returns a screen's view with its event as JSON text. A display that knows the current version gets only `UNCHANGED`.
 */
export async function askScreenView(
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
      readModels.answerTo(store, 'screenView', {
        screen,
        ageGroupNames: ageGroupNamesOf(store),
        knownVersion,
      }),
    );
  }
  return view.version === knownVersion ? UNCHANGED : view.text;
}

type RequestView = (knownVersion: string | undefined) => Promise<Answer>;

/** Shared by all displays: the text of a large field takes megabytes, and hundreds may request it at once. */
class CachedView {
  requestedAt = 0;
  text = '';
  version: string | undefined;
  /** Revision of the event. The view stays valid until it changes. */
  revision: number | undefined;
  #last: Promise<void> = Promise.resolve();
  /** Not sent yet, so later requests can share it. */
  #next: Promise<void> | null = null;
  /** From the latest request, which has the screen's current settings. */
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

/** Returns what the cloud shows of a screen, as JSON text. */
export function askScreenSnapshot(
  readModels: ReadModels,
  store: EventStore,
  screen: EventScreen,
): Promise<string> {
  return readModels.ask(store, 'screenSnapshot', { screen, ageGroupNames: ageGroupNamesOf(store) });
}

const ageGroupNamesOf = ({ ageGroups }: EventStore) =>
  [...ageGroups.values()].map(({ code, label }) => [code, label ?? ''] as const);
