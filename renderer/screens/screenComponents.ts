import { lazy, type ComponentType } from 'react';
import type { LowResScreenType, ScreenType } from '../domain/contracts/screenOptions';
import type { EventScreen } from '../domain/generated/records';
import type { ScreenEntryProps } from './screenEntry';

type ScreenComponent = ComponentType<ScreenEntryProps>;

/** Loads the code of a screen only when a display shows that screen. */
function screen<View>(load: () => Promise<ComponentType<ScreenEntryProps<View>>>): ScreenComponent {
  return lazy(async () => ({ default: (await load()) as ScreenComponent }));
}

export const LastArrivalsScreen = screen(
  async () => (await import('./last-arrivals/ScreenLastArrivalsTwoColumn')).ScreenLastArrivalsTwoColumn,
);

const SCREENS: Record<ScreenType | 'race-progress', ScreenComponent> = {
  'last-arrivals': LastArrivalsScreen,
  podiums: screen(async () => (await import('./podiums/ScreenPodiumsRotator')).ScreenPodiumsRotator),
  'race-progress': screen(async () => (await import('./race-progress/LiveRaceProgress')).LiveRaceProgress),
  'checkpoint-info': screen(
    async () => (await import('./checkpoint-info/ScreenCheckpointInfo')).ScreenCheckpointInfo,
  ),
  'event-showcase': screen(async () => (await import('./showcase/ScreenEventShowcase')).ScreenEventShowcase),
  'bib-check': screen(async () => (await import('./kiosks/bib-check/ScreenBibCheck')).ScreenBibCheck),
  'race-check': screen(async () => (await import('./kiosks/race-check/ScreenRaceCheck')).ScreenRaceCheck),
};

const LOW_RES_SCREENS: Record<LowResScreenType, ScreenComponent> = {
  'last-arrivals': screen(
    async () => (await import('./last-arrivals/ScreenLastArrivalsLowRes')).ScreenLastArrivalsLowRes,
  ),
  podiums: screen(async () => (await import('./podiums/ScreenPodiumsLowRes')).ScreenPodiumsLowRes),
  'checkpoint-info': screen(
    async () => (await import('./checkpoint-info/ScreenCheckpointInfoLowRes')).ScreenCheckpointInfoLowRes,
  ),
};

const componentIn = (screens: Readonly<Record<string, ScreenComponent>>, type: string) =>
  Object.hasOwn(screens, type) ? screens[type] : undefined;

/** Returns undefined if this version does not know the screen's type. Render the component inside `ScreenPageFrame`. */
export function screenComponentOf({ screen_type, low_res }: EventScreen): ScreenComponent | undefined {
  const type = screen_type ?? '';
  return (low_res && componentIn(LOW_RES_SCREENS, type)) || componentIn(SCREENS, type);
}
