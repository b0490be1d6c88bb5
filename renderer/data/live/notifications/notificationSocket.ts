import { parseJsonObject } from '../../mutationResults';

const FIRST_DELAY_MS = 1000;
const MAX_DELAY_MS = 30_000;
const WATCHDOG_MS = 5000;
/** If the watchdog is this late, the computer has slept and the socket only seems to be open. */
const SLEEP_MS = 15_000;
const CONNECTING_TIMEOUT_MS = 20_000;

/** Both fields are null before the first attempt to connect. */
export interface SocketStatus {
  /** Never the browser's own error, which contains the address and therefore the company's key. */
  error: Error | null;
  connected: boolean | null;
}

export type CloudMessage = Record<string, unknown>;

interface SocketListener {
  onStatus(status: SocketStatus): void;
  onMessage(message: CloudMessage): void;
}

/** Reconnects after every failure, until the returned function is called. */
export function keepSocketOpen(address: string, { onStatus, onMessage }: SocketListener): () => void {
  let socket: WebSocket | null = null;
  let startedAt = 0;
  let lastTick = Date.now();
  let delay = FIRST_DELAY_MS;
  let retryTimer: ReturnType<typeof setTimeout> | undefined;

  function open(): void {
    startedAt = Date.now();
    socket = new WebSocket(address);
    socket.onopen = () => {
      delay = FIRST_DELAY_MS;
      onStatus({ error: null, connected: true });
    };
    socket.onerror = () =>
      onStatus({ error: new Error('The notifications socket failed'), connected: false });
    socket.onclose = () => reconnect('closed');
    socket.onmessage = ({ data }) => {
      const message = parseJsonObject<CloudMessage>(String(data));
      if (message) onMessage(message);
    };
  }

  /** Does not wait for the server's response, which never arrives on a dead connection. */
  function close(reason: string): void {
    if (!socket) return;
    socket.onopen = socket.onerror = socket.onclose = socket.onmessage = null;
    socket.close(1000, reason);
    socket = null;
    onStatus({ error: null, connected: false });
  }

  function reconnect(reason: string): void {
    if (!socket) return;
    close(reason);
    retryTimer = setTimeout(() => {
      delay = Math.min(delay * 2, MAX_DELAY_MS);
      open();
    }, delay);
  }

  const isOpen = () => socket?.readyState === WebSocket.OPEN;

  const watchdog = setInterval(() => {
    const now = Date.now();
    const hasSlept = now - lastTick > SLEEP_MS;
    const mayStillOpen =
      socket?.readyState === WebSocket.CONNECTING && now - startedAt < CONNECTING_TIMEOUT_MS;
    lastTick = now;
    if (hasSlept) reconnect('sleep_resume');
    else if (!isOpen() && !mayStillOpen) reconnect('not_open');
  }, WATCHDOG_MS);

  function onVisibilityChange(): void {
    if (document.visibilityState === 'visible' && !isOpen()) reconnect('resume_visible');
  }
  function onFocus(): void {
    if (!isOpen()) reconnect('focus_resume');
  }
  document.addEventListener('visibilitychange', onVisibilityChange);
  window.addEventListener('focus', onFocus);
  open();

  return () => {
    document.removeEventListener('visibilitychange', onVisibilityChange);
    window.removeEventListener('focus', onFocus);
    clearInterval(watchdog);
    clearTimeout(retryTimer);
    close('Switching event / unmount');
  };
}
