import type { ReactNode } from 'react';
import { DockInteractionProvider } from '../../domain/stores/dockInteraction';
import { LazyScreen } from './LazyScreen';
import type { TabType } from './tabTypes';

export interface TabContentProps {
  event_token: string;
  company_api_token: string;
  tabId: string;
  tabType: string;
  tabProps: TabProps;
}

/** What the openers of tabs give to their screens. */
export interface TabProps {
  raceToken?: string;
  checkpointToken?: string;
  lapId?: string;
  tabId?: string;
  segmentToken?: string;
  segmentName?: string;
  raceOrder?: number;
  raceSegments?: unknown;
  teamCupId?: string;
  teamCupName?: string;
  participant?: unknown;
  participant_token?: string;
}

/**
 * The screen of each type of tab. Its code is loaded when the first tab of the type is shown:
 *
 *   const DevicesView = lazy(async () => ({ default: (await import('…/DevicesView')).DevicesView }));
 *   'devices-list': ({ event_token }) => <DevicesView event_token={event_token} />,
 *
 * What has no screen yet stands in no menu either.
 */
const screens: Partial<Record<TabType, (props: TabContentProps) => ReactNode>> = {};

export function hasScreen(tabType: TabType): boolean {
  return tabType in screens;
}

/** Shows the screen of a tab; nothing for a type without one. */
export function TabContent(props: TabContentProps) {
  const screen = screens[props.tabType as TabType];
  if (!screen) return null;
  return (
    <DockInteractionProvider>
      <LazyScreen>{screen(props)}</LazyScreen>
    </DockInteractionProvider>
  );
}
