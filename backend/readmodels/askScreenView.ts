import type { EventScreen } from '../../renderer/domain/generated/records';
import { UNCHANGED } from '../../renderer/domain/results/screenViews';
import type { EventStore } from '../storage/eventStore';
import type { ReadModels } from './readModels';

/** What the displays of a screen got last. */
const finishedViews = new WeakMap<EventScreen, FinishedView>();

/** The JSON text of a screen's view with its event; for a display that knows it already only that it is unchanged. */
export async function askScreenView(
  readModels: ReadModels,
  store: EventStore,
  screen: EventScreen,
  knownVersion?: string | null,
): Promise<string> {
  const view = finishedViews.get(screen) ?? new FinishedView();
  finishedViews.set(screen, view);
  await view.renew((version) =>
    readModels.ask(store, 'screenView', {
      screen,
      ageGroupNames: ageGroupNamesOf(store),
      knownVersion: version,
    }),
  );
  return view.version === knownVersion ? UNCHANGED : view.text;
}

/** One text for all displays: that of a large field takes megabytes, and hundreds may ask together. */
class FinishedView {
  text = '';
  version: string | undefined;
  #last: Promise<void> = Promise.resolve();
  /** Not sent yet, so that it can still answer whoever asks now. */
  #next: Promise<void> | null = null;

  renew(ask: (version: string | undefined) => Promise<string>): Promise<void> {
    this.#next ??= this.#last = this.#last
      .catch(() => undefined)
      .then(async () => {
        this.#next = null;
        const answer = await ask(this.version);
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
