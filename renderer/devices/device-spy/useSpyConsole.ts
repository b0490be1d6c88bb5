/*
 * Runs the spy console of one device: it registers the device with the backend, formats the
 * incoming events and keeps the latest lines. Lines gather in a ref and are copied to React state
 * by a timer, while an active recording receives each line at once, so the log does not depend on
 * what is drawn or cleared. Starting a recording first writes the lines already held, and
 * unmounting stops it and flushes the rest.
 */
import { useApolloClient, useSubscription } from '@apollo/client/react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { desktopBridge } from '../../data/desktopBridge';
import { DeviceSpyEventDocument, SetDeviceSpySessionDocument } from '../../data/generated/graphql';
import { onMissedMessages } from '../../data/links/missedMessages';
import { LOCAL_MESSAGES } from '../../data/live/localMessages';
import { showErrorToast, showInfoToast } from '../../ui/toasts/toasts';
import { formatDeviceSpyLine, SpyRecording } from './deviceSpyModel';
import { showRecordingStarted, showRecordingStopped } from './spyNotices';

/**
 * The limit is applied when drawing, so the ref may hold more lines between two draws.
 */
const MAX_LINES = 5000;
/** Updating the console for every line would be too slow, because a reader may send hundreds of lines per second. */
const DRAW_MS = 200;

export interface SpyLine {
  id: number;
  text: string;
}

export function useSpyConsole(
  device_token: string,
  label: string,
  onRecordingChange: (isOn: boolean) => void,
) {
  const [lines, setLines] = useState<readonly SpyLine[]>([]);
  const [isRecording, setIsRecording] = useState(false);
  // A ref, because new lines must not render by themselves, and because code that continues after
  // an `await` has to see the current values.
  const session = useRef({ lines: [] as SpyLine[], count: 0, isMounted: true, isStarting: false });
  const drawing = useRef<ReturnType<typeof setTimeout>>(undefined);
  const recording = useRef<SpyRecording>(null);
  useSpyRegistration(device_token);

  function draw() {
    drawing.current = undefined;
    session.current.lines = session.current.lines.slice(-MAX_LINES);
    // The state gets its own copy, since later events are pushed into the array in the ref.
    setLines([...session.current.lines]);
  }

  useSubscription(DeviceSpyEventDocument, {
    ...LOCAL_MESSAGES,
    variables: { device_token },
    onData: ({ data }) => {
      if (!data.data?.deviceSpyEvent) return;
      const text = formatDeviceSpyLine(data.data.deviceSpyEvent);
      // The counter keeps rising when lines are dropped or cleared, so an id is not reused while
      // the console is mounted.
      session.current.lines.push({ id: session.current.count++, text });
      recording.current?.add([text]);
      // A draw that is already pending is kept, so a burst of events within 200 ms leads to one
      // update.
      drawing.current ??= setTimeout(draw, DRAW_MS);
    },
  });

  function setRecording(next: SpyRecording | null) {
    recording.current = next;
    setIsRecording(next !== null);
    onRecordingChange(next !== null);
  }

  async function startRecording() {
    const bridge = desktopBridge;
    if (!bridge) return showInfoToast('Device Spy recording is not available');
    // `isRecording` is still false while the file is being created, so a second click lands here
    // again. Without this check it would create a second file.
    if (session.current.isStarting) return;
    session.current.isStarting = true;
    const filePath = await bridge
      .createDeviceSpyLog({ deviceName: label, deviceToken: device_token })
      .catch(showErrorToast);
    session.current.isStarting = false;
    // If the console was closed during the wait, its cleanup has already run and nothing would
    // stop a recording started now.
    if (!filePath || !session.current.isMounted) return;

    // The `catch` turns a failed append into a toast, because `SpyRecording` needs a promise that
    // does not reject.
    const started = new SpyRecording(filePath, (content) =>
      bridge.appendDeviceSpyLog({ filePath, content }).catch(showErrorToast),
    );
    // There is no `await` between copying the held lines and `setRecording`, so no event can slip
    // in between and be lost or written twice.
    started.add(session.current.lines.map(({ text }) => text));
    void started.flush();
    setRecording(started);
    showRecordingStarted(filePath);
  }

  async function stopRecording() {
    const stopped = recording.current;
    if (!stopped) return;
    // Detached before the wait, so new lines no longer reach this recording and a second call
    // finds nothing to stop. The notice follows once the last batch has been handled.
    setRecording(null);
    await stopped.flush();
    showRecordingStopped(stopped.filePath);
  }

  // An effect event sees the latest props and functions, although the effect below has no
  // dependencies and its cleanup runs only on unmount.
  const end = useEffectEvent(() => {
    session.current.isMounted = false;
    clearTimeout(drawing.current);
    void stopRecording();
  });
  useEffect(() => () => end(), []);

  // Empties the console only. Lines already passed to a recording are still written.
  function clear() {
    session.current.lines = [];
    setLines([]);
  }

  return { lines, isRecording, clear, toggleRecording: isRecording ? stopRecording : startRecording };
}

/** The backend sends only the traffic of registered devices, and forgets them when it restarts. */
function useSpyRegistration(device_token: string) {
  const client = useApolloClient();
  useEffect(() => {
    let hasEnded = false;
    // Reads `hasEnded` at the time of the call, so one function serves the first registration, the
    // repeats after missed messages and the final removal. An error is shown only while the
    // session is still wanted.
    const register = () =>
      void client
        .mutate({ mutation: SetDeviceSpySessionDocument, variables: { device_token, active: !hasEnded } })
        .catch((error: unknown) => hasEnded || showErrorToast(error));
    register();
    const stopListening = onMissedMessages(register);
    return () => {
      // Must be set before `register` runs, or the cleanup would register the device again instead
      // of removing it.
      hasEnded = true;
      stopListening();
      register();
    };
  }, [client, device_token]);
}
