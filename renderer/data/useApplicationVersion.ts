import { useEffect, useState } from 'react';
import type { AppUpdateState } from '../../main/bridge/records';
import { desktopBridge } from './desktopBridge';
import { isDesktopApp } from './runMode';
import { WEB_VERSION } from './webVersion';

/** The application's version, and in the desktop build what is known of newer ones. */
export function useApplicationVersion() {
  const [appVersion, setAppVersion] = useState(isDesktopApp ? '' : WEB_VERSION);
  const [appUpdate, setAppUpdate] = useState<AppUpdateState | null>(null);

  useEffect(() => {
    if (!desktopBridge) return;
    let mounted = true;
    const receive = (state: AppUpdateState | null) => {
      if (mounted && state) setAppUpdate((held) => newerState(held, state));
    };

    desktopBridge.getAppVersion().then(
      (version) => mounted && setAppVersion(version ?? ''),
      () => {},
    );
    const unsubscribe = desktopBridge.onAppUpdateState(receive);
    desktopBridge.getAppUpdateState().then(receive, () => {});
    return () => {
      mounted = false;
      unsubscribe();
    };
  }, []);

  return { appVersion, appUpdate };
}

/** Answers may overtake each other; the revision tells which state is newer. */
function newerState(held: AppUpdateState | null, received: AppUpdateState): AppUpdateState {
  return held && received.revision < held.revision ? held : received;
}
