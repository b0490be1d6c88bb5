/*
 * Looks up one screen in the event's list, polls its view if its type has one, and renders the
 * matching component. The list has to arrive first, because the record supplies both the type and
 * the data for the lock. The lock form goes to the frame in every state, so a code can be typed
 * while the page is still loading.
 */
import { hasScreenView } from '../../domain/contracts/screenOptions';
import { LastArrivalsScreen, screenComponentOf } from '../screenComponents';
import { ConnectionNotice } from './ConnectionNotice';
import { screenUnlockKey } from './screenLock';
import { ScreenLockOverlay } from './ScreenLockOverlay';
import { ScreenMessage, ScreenPageFrame } from './ScreenPageFrame';
import { useLocalLock } from './useLocalLock';
import { useEventScreens, useScreenView } from './useLocalScreen';

/** Shows a screen or kiosk on the race's local network, with data from the timing backend. */
export function LocalScreenPage({ eventToken, screenToken }: { eventToken?: string; screenToken?: string }) {
  const list = useEventScreens(eventToken);
  const screen = list.screens?.find(({ screen_token }) => screen_token === screenToken);
  const isPolled = screen !== undefined && hasScreenView(screen.screen_type);
  // Hooks must run on every render, so polling is held back by passing an undefined token instead
  // of skipping the call.
  const shown = useScreenView(eventToken, isPolled ? screenToken : undefined);
  const { view, event, loading, staleSince } = shown;
  const lock = useLocalLock(screenUnlockKey(eventToken, screenToken), screen);

  const lockForm = lock.isLocked && (
    <ScreenLockOverlay
      screenType={screen?.screen_type}
      screenToken={screenToken}
      error={lock.error}
      onSubmit={lock.submit}
      onType={lock.clearError}
    />
  );
  // A type without a view needs only its record, while a polled type also waits for its first
  // view.
  if (!screen || (isPolled && !view)) {
    const isLoading = list.loading || (isPolled && loading);
    return (
      <ScreenPageFrame lock={lockForm}>
        <ScreenMessage>{isLoading ? 'Loading screen...' : 'Screen not found'}</ScreenMessage>
      </ScreenPageFrame>
    );
  }

  // A type without a component of its own falls back to the last arrivals.
  const Screen = screenComponentOf(screen) ?? LastArrivalsScreen;
  return (
    <ScreenPageFrame lock={lockForm}>
      <Screen
        eventToken={eventToken}
        screenSlug={screenToken}
        // The settings in `shown` are newer than the list of screens. For example, they no longer contain deleted
        // races.
        screenConfig={shown.screen ?? screen}
        snapshotView={view}
        snapshotEvent={event}
      />
      {staleSince !== null && <ConnectionNotice since={staleSince} />}
    </ScreenPageFrame>
  );
}
