import { createDesktopBridge, type BridgeHost } from '../../bridge/createDesktopBridge';
import { encodeMessage, POST_BINDING, RECEIVER, type FromPage, type ToPage } from '../pageMessages';

type PageGlobals = Record<string, unknown>;
type Listener = (...payload: never[]) => void;

/** Prepares the page of the application's window, before any of its own code runs. */
export function startMainPage(environment: BridgeHost['environment']): void {
  const globals = globalThis as unknown as PageGlobals;
  const postText = globals[POST_BINDING] as ((text: string) => void) | undefined;
  delete globals[POST_BINDING];
  if (!postText || window !== window.top) return;

  const post = (message: FromPage) => postText(encodeMessage(message));
  try {
    const bridge = createDesktopBridge({ ...connect(post), environment });
    Object.defineProperty(globals, 'desktopBridge', { value: bridge, enumerable: true });
  } catch (error) {
    const { name, message, stack } = error as Error;
    post({ type: 'script-error', name, message, stack: stack ?? null });
  }
  behaveLikeAWindow(post);
}

function connect(post: (message: FromPage) => void): Omit<BridgeHost, 'environment'> {
  const answers = new Map<number, { resolve: (value: never) => void; reject: (error: Error) => void }>();
  const listeners = new Map<string, Set<Listener>>();
  let lastId = 0;

  const receive = (message: ToPage) => {
    if (message.type === 'event') {
      for (const listener of [...(listeners.get(message.channel) ?? [])])
        listener(...(message.payload as never[]));
      return;
    }
    const waiting = answers.get(message.id);
    answers.delete(message.id);
    if (message.type === 'answer') waiting?.resolve(message.value as never);
    else waiting?.reject(new Error(message.message));
  };
  Object.defineProperty(globalThis, RECEIVER, { value: receive });

  return {
    request: (channel, ...payload) =>
      new Promise((resolve, reject) => {
        const id = ++lastId;
        answers.set(id, { resolve, reject });
        post({ type: 'request', id, channel, payload });
      }),
    notify: (channel, ...payload) => post({ type: 'notice', channel, payload }),
    listen: (channel, listener) => {
      // A function of its own for each subscription, so that removing one never removes another.
      const own: Listener = (...payload) => (listener as Listener)(...payload);
      const all = listeners.get(channel) ?? new Set();
      listeners.set(channel, all.add(own));
      return () => void all.delete(own);
    },
  };
}

/** Tells the main process what a window toolkit would tell it by itself. */
function behaveLikeAWindow(post: (message: FromPage) => void): void {
  // The browser then asks before the window closes, and the main process answers.
  window.addEventListener('beforeunload', (event) => event.preventDefault());
  document.addEventListener('visibilitychange', () =>
    post({ type: 'visibility', visible: document.visibilityState === 'visible' }),
  );
  window.addEventListener('focus', () => post({ type: 'focus' }));
  window.addEventListener('resize', () => post({ type: 'resized', width: outerWidth, height: outerHeight }));

  window.open = (url = '') => {
    post({ type: 'open-window', url: new URL(url, location.href).href });
    return null;
  };
  const openLinkOutside = (event: MouseEvent) => {
    const link = (event.target as Element | null)?.closest?.<HTMLAnchorElement>('a[href]');
    const wantsWindow =
      link?.target === '_blank' || event.button === 1 || event.ctrlKey || event.shiftKey || event.metaKey;
    if (!link || !wantsWindow || link.hasAttribute('download') || event.defaultPrevented) return;
    event.preventDefault();
    post({ type: 'open-window', url: link.href });
  };
  window.addEventListener('click', openLinkOutside);
  window.addEventListener('auxclick', openLinkOutside);

  // A file dropped beside the places that take files would replace the page.
  for (const type of ['dragover', 'drop'] as const) {
    window.addEventListener(type, (event) => {
      if (event.defaultPrevented) return;
      event.preventDefault();
      if (event.dataTransfer) event.dataTransfer.dropEffect = 'none';
    });
  }
}
