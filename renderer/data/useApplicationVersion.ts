/*
 * Provides the application version and the latest update state. In a browser the version is the
 * built-in constant and no update state arrives. On the desktop both are requested through the
 * bridge after mounting, and failed requests leave the values as they were.
 */
import { useEffect, useState } from 'react';
import type { AppUpdateState } from '../../main/bridge/records';
import { desktopBridge } from './desktopBridge';
import { isDesktopApp } from './runMode';
import { WEB_VERSION } from './webVersion';

export function useApplicationVersion() {
  const [appVersion, setAppVersion] = useState(isDesktopApp ? '' : WEB_VERSION);
  const [appUpdate, setAppUpdate] = useState<AppUpdateState | null>(null);

  useEffect(() => {
    if (!desktopBridge) return;
    // Promises can't be cancelled, so late answers are ignored after unmounting.
    let mounted = true;
    const receive = (state: AppUpdateState | null) => {
      if (mounted && state) setAppUpdate((held) => newerState(held, state));
    };

    desktopBridge.getAppVersion().then(
      (version) => mounted && setAppVersion(version ?? ''),
      () => {},
    );
    // Subscribing before the request means that a change in between isn't missed. `newerState`
    // then keeps the higher revision, whichever arrives first.
    const unsubscribe = desktopBridge.onAppUpdateState(receive);
    desktopBridge.getAppUpdateState().then(receive, () => {});
    return () => {
      mounted = false;
      unsubscribe();
    };
  }, []);

  return { appVersion, appUpdate };
}

/** Responses can arrive out of order. */
function newerState(held: AppUpdateState | null, received: AppUpdateState): AppUpdateState {
  return held && received.revision < held.revision ? held : received;
}
