import { useApolloClient, useSubscription } from '@apollo/client/react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { desktopBridge } from '../../data/desktopBridge';
import { DeviceSpyEventDocument, SetDeviceSpySessionDocument } from '../../data/generated/graphql';
import { onMissedMessages } from '../../data/links/missedMessages';
import { LOCAL_MESSAGES } from '../../data/live/localMessages';
import { showErrorToast, showInfoToast } from '../../ui/toasts/toasts';
import { formatDeviceSpyLine, SpyRecording } from './deviceSpyModel';
import { showRecordingStarted, showRecordingStopped } from './spyNotices';

const MOST_LINES = 5000;
/** Traffic can be dense, so the console is updated at most this often. */
const DRAW_MS = 200;

export interface SpyLine {
  id: number;
  text: string;
}

/** Collects the traffic of one reader while the component is mounted, and records it on request. */
export function useSpyConsole(
  device_token: string,
  label: string,
  onRecordingChange: (isOn: boolean) => void,
) {
  const [lines, setLines] = useState<readonly SpyLine[]>([]);
  const [isRecording, setIsRecording] = useState(false);
  const held = useRef({ lines: [] as SpyLine[], count: 0, isMounted: true, isStarting: false });
  const drawing = useRef<ReturnType<typeof setTimeout>>(undefined);
  const recording = useRef<SpyRecording>(null);
  useSpyRegistration(device_token);

  function draw() {
    drawing.current = undefined;
    held.current.lines = held.current.lines.slice(-MOST_LINES);
    setLines([...held.current.lines]);
  }

  useSubscription(DeviceSpyEventDocument, {
    ...LOCAL_MESSAGES,
    variables: { device_token },
    onData: ({ data }) => {
      if (!data.data?.deviceSpyEvent) return;
      const text = formatDeviceSpyLine(data.data.deviceSpyEvent);
      held.current.lines.push({ id: held.current.count++, text });
      recording.current?.add([text]);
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
    if (held.current.isStarting) return;
    held.current.isStarting = true;
    const filePath = await bridge
      .createDeviceSpyLog({ deviceName: label, deviceToken: device_token })
      .catch(showErrorToast);
    held.current.isStarting = false;
    if (!filePath || !held.current.isMounted) return;

    const started = new SpyRecording(filePath, (content) =>
      bridge.appendDeviceSpyLog({ filePath, content }).catch(showErrorToast),
    );
    started.add(held.current.lines.map(({ text }) => text));
    void started.flush();
    setRecording(started);
    showRecordingStarted(filePath);
  }

  async function stopRecording() {
    const stopped = recording.current;
    if (!stopped) return;
    setRecording(null);
    await stopped.flush();
    showRecordingStopped(stopped.filePath);
  }

  const end = useEffectEvent(() => {
    held.current.isMounted = false;
    clearTimeout(drawing.current);
    void stopRecording();
  });
  useEffect(() => () => end(), []);

  function clear() {
    held.current.lines = [];
    setLines([]);
  }

  return { lines, isRecording, clear, toggleRecording: isRecording ? stopRecording : startRecording };
}

/** The backend sends traffic only for registered devices, and loses the registration when it restarts. */
function useSpyRegistration(device_token: string) {
  const client = useApolloClient();
  useEffect(() => {
    let hasEnded = false;
    const tell = () =>
      void client
        .mutate({ mutation: SetDeviceSpySessionDocument, variables: { device_token, active: !hasEnded } })
        .catch((error: unknown) => hasEnded || showErrorToast(error));
    tell();
    const stopListening = onMissedMessages(tell);
    return () => {
      hasEnded = true;
      stopListening();
      tell();
    };
  }, [client, device_token]);
}
