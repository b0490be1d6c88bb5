/*
 * Holds the access code of a screen and keeps its snapshot up to date. A typed or stored code goes
 * through `unlock` and becomes `code` once the cloud accepts it; from then on the interval and the
 * subscription both call `reload`. A refusal locks the page and removes the data, while a failure
 * keeps the code and the last data.
 */
import { useApolloClient, useSubscription } from '@apollo/client/react';
import { useCallback, useEffect, useRef, useState } from 'react';
import { GetScreensSnapshotDocument, ScreensSnapshotUpdatedDocument } from '../../data/generated/graphql';
import { errorMessage } from '../../domain/formats/errorMessage';
import type { EventScreen } from '../../domain/generated/records';
import { isShownInCloud } from '../../domain/contracts/screenOptions';
import { forgetScreenUnlock, readScreenUnlock, screenUnlockKey, storeScreenUnlock } from '../page/screenLock';

const POLL_MS = 5000;
export const UNABLE_TO_LOAD = 'Unable to load the screen. Retry the connection.';

type Outcome = 'accepted' | 'refused' | 'failed';

/** The cloud checks the access code with every request. */
export function useCloudSnapshot(event_token: string, screen_token: string, screen: EventScreen | undefined) {
  const client = useApolloClient();
  const key = screenUnlockKey(event_token, screen_token);
  /** Null while the page is locked. */
  const [code, setCode] = useState<string | null>(null);
  const [lockError, setLockError] = useState('');
  const [rawPayload, setRawPayload] = useState<string | null>(null);
  const [hasFailed, setFailed] = useState(false);
  /** When the race laptop last sent data. Null while it sends data regularly. */
  const [staleSince, setStaleSince] = useState<number | null>(null);

  // Must stay the same between renders, because the polling and the remembered unlock depend on it
  // and would otherwise restart with each render.
  const read = useCallback(
    async (access_code: string): Promise<Outcome> => {
      try {
        const variables = { event_token, screen_token, access_code };
        const query = GetScreensSnapshotDocument;
        const snapshot = (await client.query({ query, variables, fetchPolicy: 'no-cache' })).data
          ?.getScreensSnapshot;
        // A snapshot of another event is dropped although the code was accepted. The page then
        // waits for the next one.
        setRawPayload(snapshot?.event_token === event_token ? (snapshot.payload ?? null) : null);
        // A missing or unreadable date gives NaN, which is not null and therefore still counts as
        // late.
        setStaleSince(snapshot?.is_late ? Date.parse(snapshot.updated_at ?? '') : null);
        setFailed(false);
        return 'accepted';
      } catch (error) {
        setFailed(true);
        // An error without one of these names says nothing about the code, so neither the code nor
        // the data on screen is touched.
        if (!/ScreenAccessDenied|NotAuthorized/.test(errorMessage(error))) return 'failed';
        setCode(null);
        setRawPayload(null);
        setLockError('Invalid access code');
        forgetScreenUnlock(key);
        return 'refused';
      }
    },
    [client, event_token, screen_token, key],
  );

  const unlock = useCallback(
    async (accessCode: string): Promise<Outcome> => {
      const outcome = await read(accessCode);
      if (outcome === 'accepted') setCode(accessCode);
      // After a refusal, `read` has already set the message, so it must not be overwritten here.
      if (outcome !== 'refused') setLockError(outcome === 'failed' ? UNABLE_TO_LOAD : '');
      return outcome;
    },
    [read],
  );

  async function submit(typed: string): Promise<void> {
    if (!typed) return setLockError('Password required');
    // Stored only after acceptance, so a mistyped code is not remembered.
    if ((await unlock(typed)) === 'accepted') storeScreenUnlock(key, typed);
  }

  // A null key turns the effect off while the page is unlocked, the screen is unknown or the kiosk
  // is not shown in the cloud. After a refusal the effect runs again, but `read` has already
  // removed the stored code.
  useRememberedUnlock(code === null && screen && isShownInCloud(screen) ? key : null, unlock);

  // Shared by the interval and the subscription, so a slow request is not joined by a second one.
  // An update skipped this way is picked up by a later poll.
  const isReading = useRef(false);
  const reload = useCallback(() => {
    if (code === null || isReading.current) return;
    isReading.current = true;
    void read(code).finally(() => (isReading.current = false));
  }, [code, read]);
  useEffect(() => {
    const timer = setInterval(reload, POLL_MS);
    return () => clearInterval(timer);
  }, [reload]);
  // The message is only a signal to read again, because the snapshot has to be requested with the
  // access code.
  useSubscription(ScreensSnapshotUpdatedDocument, {
    variables: { event_token },
    skip: code === null || screen?.screen_type === 'bib-check',
    ignoreResults: true,
    fetchPolicy: 'no-cache',
    onData: reload,
  });

  return {
    code,
    rawPayload,
    hasFailed,
    staleSince,
    reload,
    lockError,
    submit,
    clearLockError: () => setLockError(''),
  };
}

/** Nobody operates a display, so the stored code is sent again until the cloud accepts or refuses it. */
function useRememberedUnlock(key: string | null, unlock: (code: string) => Promise<Outcome>): void {
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let isCancelled = false;
    async function attempt(): Promise<void> {
      const remembered = readScreenUnlock(key);
      const hasFailed = remembered && (await unlock(remembered)) === 'failed';
      // The cleanup may have run during the request, when there was no timer to clear yet. Without
      // this check, an unmounted page would go on trying.
      if (hasFailed && !isCancelled) timer = setTimeout(() => void attempt(), POLL_MS);
    }
    void attempt();
    return () => {
      isCancelled = true;
      clearTimeout(timer);
    };
  }, [key, unlock]);
}
