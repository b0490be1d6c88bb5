import { lazy, type ComponentType } from 'react';
import type { EventScreen } from '../domain/generated/records';
import type { ScreenEntryProps } from './screenEntry';

type ScreenComponent = ComponentType<ScreenEntryProps>;

/** A display loads only the screen that it shows. Each is handed the view of its own type. */
function screen<View>(load: () => Promise<ComponentType<ScreenEntryProps<View>>>): ScreenComponent {
  return lazy(async () => ({ default: (await load()) as ScreenComponent }));
}

export const LastArrivalsScreen = screen(
  async () => (await import('./last-arrivals/ScreenLastArrivalsTwoColumn')).ScreenLastArrivalsTwoColumn,
);

const SCREENS = new Map<unknown, ScreenComponent>([
  ['last-arrivals', LastArrivalsScreen],
  ['podiums', screen(async () => (await import('./podiums/ScreenPodiumsRotator')).ScreenPodiumsRotator)],
  ['race-progress', screen(async () => (await import('./race-progress/LiveRaceProgress')).LiveRaceProgress)],
  [
    'checkpoint-info',
    screen(async () => (await import('./checkpoint-info/ScreenCheckpointInfo')).ScreenCheckpointInfo),
  ],
  [
    'event-showcase',
    screen(async () => (await import('./showcase/ScreenEventShowcase')).ScreenEventShowcase),
  ],
  ['bib-check', screen(async () => (await import('./kiosks/bib-check/ScreenBibCheck')).ScreenBibCheck)],
  ['race-check', screen(async () => (await import('./kiosks/race-check/ScreenRaceCheck')).ScreenRaceCheck)],
]);

const LOW_RES_SCREENS = new Map<unknown, ScreenComponent>([
  [
    'last-arrivals',
    screen(async () => (await import('./last-arrivals/ScreenLastArrivalsLowRes')).ScreenLastArrivalsLowRes),
  ],
  ['podiums', screen(async () => (await import('./podiums/ScreenPodiumsLowRes')).ScreenPodiumsLowRes)],
  [
    'checkpoint-info',
    screen(
      async () => (await import('./checkpoint-info/ScreenCheckpointInfoLowRes')).ScreenCheckpointInfoLowRes,
    ),
  ],
]);

/** Undefined for a type that this version does not know. Render it inside `ScreenPageFrame`. */
export function screenComponentOf({ screen_type, low_res }: EventScreen): ScreenComponent | undefined {
  return (low_res && LOW_RES_SCREENS.get(screen_type)) || SCREENS.get(screen_type);
}
