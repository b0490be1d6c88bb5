import type { EventScreen } from '../../renderer/domain/generated/records';
import { UNCHANGED } from '../../renderer/domain/results/screenViews';
import type { EventStore } from '../storage/eventStore';
import type { Answer } from './messages';
import type { ReadModels } from './readModels';

/** A view that no display has asked for so long is forgotten. */
const UNASKED_MS = 60_000;

const finishedViews = new WeakMap<ReadModels, Map<string, FinishedView>>();

/** The JSON text of a screen's view with its event; for a display that knows it already only that it is unchanged. */
export async function askScreenView(
  readModels: ReadModels,
  store: EventStore,
  screen: EventScreen,
  knownVersion?: string | null,
): Promise<string> {
  const views = finishedViews.get(readModels) ?? new Map<string, FinishedView>();
  finishedViews.set(readModels, views);
  const key = `${store.token} ${screen.screen_token}`;
  const view = views.get(key) ?? new FinishedView();
  views.set(key, view);
  view.askedAt = performance.now();
  for (const [other, { askedAt }] of views) if (view.askedAt - askedAt > UNASKED_MS) views.delete(other);

  if (view.revision !== store.revision) {
    await view.renew((knownVersion) =>
      readModels.answerTo(store, 'screenView', {
        screen,
        ageGroupNames: ageGroupNamesOf(store),
        knownVersion,
      }),
    );
  }
  return view.version === knownVersion ? UNCHANGED : view.text;
}

type Ask = (knownVersion: string | undefined) => Promise<Answer>;

/** One text for all displays: that of a large field takes megabytes, and hundreds may ask together. */
class FinishedView {
  askedAt = 0;
  text = '';
  version: string | undefined;
  /** The event's; while it stays, nobody needs to ask anew. */
  revision: number | undefined;
  #last: Promise<void> = Promise.resolve();
  /** Not sent yet, so that it can still answer whoever asks now. */
  #next: Promise<void> | null = null;
  /** Of whoever came last: he brings the screen as it is now. */
  #ask: Ask | undefined;

  renew(ask: Ask): Promise<void> {
    this.#ask = ask;
    this.#next ??= this.#last = this.#last
      .catch(() => undefined)
      .then(async () => {
        this.#next = null;
        const { answer, revision } = await this.#ask!(this.version);
        this.revision = revision;
        if (answer === UNCHANGED) return;
        this.text = answer;
        this.version = /^{"version":"(\w+)"/.exec(answer)?.[1];
      });
    return this.#next;
  }
}

/** The JSON text of what the cloud shows of a screen. */
export function askScreenSnapshot(
  readModels: ReadModels,
  store: EventStore,
  screen: EventScreen,
): Promise<string> {
  return readModels.ask(store, 'screenSnapshot', { screen, ageGroupNames: ageGroupNamesOf(store) });
}

const ageGroupNamesOf = ({ ageGroups }: EventStore) =>
  [...ageGroups.values()].map(({ code, label }) => [code, label ?? ''] as const);
