/*
 * Connects the page to the main process before the page's own code runs. Outgoing messages are
 * encoded and sent through a binding, or wait in a queue until it exists, while incoming ones
 * arrive at a global receiver function. On top of this, the bridge gets requests, notices and
 * subscriptions, and window events such as size, focus and opened links are reported.
 */
import { createDesktopBridge, type BridgeHost } from '../../bridge/createDesktopBridge';
import { encodeMessage, POST_BINDING, RECEIVER, type FromPage, type ToPage } from '../pageMessages';
import { holdBrowserCommands } from './browserCommands';
import { MenuBar } from './menuBar';

type Listener = (...payload: never[]) => void;

/** Runs before the page's own code. */
export function startMainPage(): void {
  // Frames inside the page get neither the bridge nor the event handlers.
  if (window !== window.top) return;
  // A page from a file has no cookies, but the browser needs a tenth of the startup time to find that out.
  Object.defineProperty(document, 'cookie', { get: () => '', set: () => {} });

  const connection = connect();
  try {
    const bridge = createDesktopBridge(connection.host);
    Object.defineProperty(globalThis, 'desktopBridge', { value: bridge, enumerable: true });
  } catch (error) {
    const { name, message, stack } = error as Error;
    // The error is reported instead of thrown, so the window events below are still sent.
    connection.post({ type: 'script-error', name, message, stack: stack ?? null });
  }
  sendWindowEvents(connection.post);
}

function connect(): { host: BridgeHost; post: (message: FromPage) => void } {
  const answers = new Map<number, { resolve: (value: never) => void; reject: (error: Error) => void }>();
  const listeners = new Map<string, Set<Listener>>();
  // The bridge holds this same object. Later messages fill it in place, because a replacement
  // would not reach the bridge.
  const environment: BridgeHost['environment'] = {};
  let menuBar: MenuBar | null = null;
  // "connected" is queued first, so it is the first message that goes out.
  const waiting: FromPage[] = [{ type: 'connected' }];
  let postText: ((text: string) => void) | null = null;
  let lastId = 0;

  const post = (message: FromPage) => {
    if (postText) postText(encodeMessage(message));
    else waiting.push(message);
  };
  // Runs at the start and again on a "connect" message, since the binding may appear later than
  // this script. The first binding found is kept, its global name is deleted, and the queue is
  // emptied in order.
  const takeBinding = () => {
    const globals = globalThis as unknown as Record<string, unknown>;
    postText ??= (globals[POST_BINDING] as typeof postText) ?? null;
    delete globals[POST_BINDING];
    if (postText) waiting.splice(0).forEach(post);
  };
  const receive = (message: ToPage) => {
    if (message.type === 'connect') return takeBinding();
    // The menu bar is created by the first menu and then updated.
    if (message.type === 'menu') return void ((menuBar ??= new MenuBar(post)).menu = message.menu);
    if (message.type === 'environment') return void Object.assign(environment, message.environment);
    if (message.type === 'event') {
      // Iterates over a copy, so a listener that unsubscribes or adds another does not change who
      // gets this event.
      const current = [...(listeners.get(message.channel) ?? [])];
      for (const listener of current) listener(...(message.payload as never[]));
      return;
    }
    // An unknown id has no entry and is ignored.
    const request = answers.get(message.id);
    answers.delete(message.id);
    if (message.type === 'answer') request?.resolve(message.value as never);
    else request?.reject(new Error(message.message));
  };
  Object.defineProperty(globalThis, RECEIVER, { value: receive });
  takeBinding();

  const host: BridgeHost = {
    environment,
    request: (channel, ...payload) =>
      new Promise((resolve, reject) => {
        const id = ++lastId;
        // Stored before posting, so that the answer finds its entry.
        answers.set(id, { resolve, reject });
        post({ type: 'request', id, channel, payload });
      }),
    notify: (channel, ...payload) => post({ type: 'notice', channel, payload }),
    listen: (channel, listener) => {
      // Each subscription gets its own function, so that removing one never removes another.
      const own: Listener = (...payload) => (listener as Listener)(...payload);
      const all = listeners.get(channel) ?? new Set();
      listeners.set(channel, all.add(own));
      return () => void all.delete(own);
    },
  };
  return { host, post };
}

function sendWindowEvents(post: (message: FromPage) => void): void {
  // Makes the browser ask before the window closes. The main process then decides.
  window.addEventListener('beforeunload', (event) => event.preventDefault());
  document.addEventListener('visibilitychange', () =>
    post({ type: 'visibility', visible: document.visibilityState === 'visible' }),
  );
  window.addEventListener('focus', () => post({ type: 'focus' }));
  const postSize = () => {
    const free = { width: screen.availWidth, height: screen.availHeight };
    post({ type: 'size', width: outerWidth, height: outerHeight, free });
  };
  window.addEventListener('resize', postSize);
  // Reports the initial size, for which there is no resize event.
  postSize();

  // The caller gets null, as from a blocked popup. The address is made absolute here, because a
  // relative one has a meaning only within this page.
  window.open = (url = '') => {
    post({ type: 'open-window', url: new URL(url, location.href).href });
    return null;
  };
  const openLinkOutside = (event: MouseEvent) => {
    const link = (event.target as Element | null)?.closest?.<HTMLAnchorElement>('a[href]');
    const wantsWindow =
      link?.target === '_blank' || event.button === 1 || event.ctrlKey || event.shiftKey || event.metaKey;
    // This listener is on the window, so handlers on the link itself run first, and a click that
    // they have cancelled is left alone. Ordinary clicks and downloads also keep their usual
    // effect.
    if (!link || !wantsWindow || link.hasAttribute('download') || event.defaultPrevented) return;
    event.preventDefault();
    post({ type: 'open-window', url: link.href });
  };
  window.addEventListener('click', openLinkOutside);
  // The middle button raises "auxclick" instead of "click".
  window.addEventListener('auxclick', openLinkOutside);

  holdBrowserCommands();

  // A file dropped outside a drop area would replace the page.
  for (const type of ['dragover', 'drop'] as const) {
    window.addEventListener(type, (event) => {
      // A drop area of the page has already accepted this event.
      if (event.defaultPrevented) return;
      event.preventDefault();
      if (event.dataTransfer) event.dataTransfer.dropEffect = 'none';
    });
  }
}
