import type { EventScreen } from '../../renderer/domain/generated/records';
import type { EventStore } from '../storage/eventStore';
import type { ReadModels } from './readModels';

/** The JSON text of a screen's view with its event: the same text for as long as nothing in it changes. */
export function askScreenView(
  readModels: ReadModels,
  store: EventStore,
  screen: EventScreen,
  knownVersion?: string | null,
): Promise<string> {
  return readModels.ask(store, 'screenView', { screen, ageGroupNames: ageGroupNamesOf(store), knownVersion });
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
