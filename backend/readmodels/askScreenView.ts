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
  const ageGroupNames = [...store.ageGroups.values()].map(({ code, label }) => [code, label ?? ''] as const);
  return readModels.ask(store, 'screenView', { screen, ageGroupNames, knownVersion });
}
