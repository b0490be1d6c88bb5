/*
 * Tests `BrowserWindow` against a fake session and a fake browser, both plain event emitters. A
 * test emits protocol events or page messages and then checks what the window recorded in `asked`,
 * `bounds` and `senders` or emitted itself. `beforeEach` renews this shared state, and
 * `openWindow` has to follow it in each test.
 */
import { EventEmitter } from 'node:events';
import { setTimeout as wait } from 'node:timers/promises';
import { beforeEach, expect, it, vi } from 'vitest';
import { BrowserWindow, type BrowserWindowDependencies } from './BrowserWindow';
import type { MessageSender } from './DesktopShell';
import { encodeMessage, type FromPage } from './pageMessages';

const PAGE = 'file:///page/index.html';
const top = (url: string) => ({ id: 'T', url });

/**
 * Looked up anew for each command, so a test can replace an answer midway. A method without an
 * entry answers with an empty object.
 */
let answers: Record<string, () => unknown>;
let state: string;
let bounds: object[];
let senders: MessageSender[];

class Session extends EventEmitter {
  readonly onEvent = this.on.bind(this);
  readonly send = async (method: string, parameters: { bounds?: { windowState?: string } } = {}) => {
    asked.push(method);
    if (method === 'Browser.setWindowBounds') {
      bounds.push(parameters.bounds!);
      // A change of size alone keeps the state, so the next `Browser.getWindowForTarget` reports
      // what was last set.
      state = parameters.bounds!.windowState ?? state;
    }
    return answers[method]?.() ?? {};
  };
  say(message: FromPage) {
    const said = { name: 'tvkPost', payload: encodeMessage(message), executionContextId: 1 };
    this.emit('Runtime.bindingCalled', said);
  }
}

let session: Session;
let browser: EventEmitter;
let asked: string[];
let opened: number;

const gone = vi.fn();

async function openWindow(hasScreen = true) {
  const openWindow = async () => {
    opened++;
    return { targetId: 'T', session };
  };
  browser = Object.assign(new EventEmitter(), { openWindow });
  const layer = {
    browser,
    hasScreen,
    onFocus: () => {},
    receive: async (sender: MessageSender) => void senders.push(sender),
  } as unknown as BrowserWindowDependencies;
  const window = new BrowserWindow({ width: 1320, height: 925, bridgeEnvironment: {} }, layer);
  window.on('page-gone', gone);
  window.loadUrl(PAGE);
  // This listener is the last one that `open` adds, so the others are in place too.
  await vi.waitFor(() => expect(session.listenerCount('Runtime.bindingCalled')).toBe(1));
  return window;
}

beforeEach(() => {
  session = new Session();
  state = 'normal';
  bounds = [];
  senders = [];
  asked = [];
  opened = 0;
  gone.mockClear();
  answers = {
    'Page.getFrameTree': () => ({ frameTree: { frame: top('') } }),
    'Browser.getVersion': () => ({ userAgent: 'Browser' }),
    'Runtime.evaluate': () => ({ result: { value: true } }),
    'Browser.getWindowForTarget': () => ({ windowId: 1, bounds: { windowState: state } }),
  };
});

it("does not replace the page's URL with an older one that arrives late", async () => {
  // Holding back this answer keeps `open` waiting while the newer navigation event arrives.
  let answerVersion: (() => void) | undefined;
  answers['Browser.getVersion'] = () =>
    new Promise((resolve) => (answerVersion = () => resolve({ userAgent: 'Browser' })));
  await openWindow();
  await vi.waitFor(() => expect(answerVersion).toBeDefined());
  session.emit('Page.frameNavigated', { frame: top(PAGE) });
  // Links context 1, from which `say` posts, to the top frame. Without it the request would have
  // no known sender and be dropped.
  session.emit('Runtime.executionContextCreated', { context: { id: 1, auxData: { frameId: 'T' } } });
  answerVersion!();
  await wait(10);
  session.say({ type: 'request', id: 1, channel: 'get-app-version', payload: [] });
  expect(senders.map(({ frame }) => frame.url)).toEqual([PAGE]);
});

const small = { width: 1280, height: 720 };
const large = { width: 1920, height: 1040 };

// On the small screen, 90 percent of 1280 × 720 is 1152 × 648, which is below the wanted 1320 ×
// 925. The window gets that size first and is then maximized.
it.each([
  { name: 'a large screen', free: large, hasScreen: true, expected: [] },
  {
    name: 'a small screen',
    free: small,
    hasScreen: true,
    expected: [{ width: 1152, height: 648 }, { windowState: 'maximized' }],
  },
  { name: 'no screen', free: small, hasScreen: false, expected: [] },
])(
  'maximizes the window only on a screen that is too small for it: $name',
  async ({ free, hasScreen, expected }) => {
    await openWindow(hasScreen);
    session.say({ type: 'size', width: 1320, height: 925, free });
    await vi.waitFor(() => expect(bounds).toEqual(expected));
  },
);

it('grows back to its minimum size, except in full screen', async () => {
  await openWindow();
  session.say({ type: 'size', width: 1320, height: 925, free: large });
  state = 'fullscreen';
  session.say({ type: 'size', width: 1280, height: 720, free: large });
  // Longer than the 300 ms after which the window would grow.
  await wait(350);
  expect(bounds).toEqual([]);
  state = 'normal';
  // The width of 1500 is above the minimum and stays, while the height rises from 720 to 925.
  session.say({ type: 'size', width: 1500, height: 720, free: large });
  await vi.waitFor(() => expect(bounds).toEqual([{ width: 1500, height: 925 }]));
});

it('reports each crash of the page or browser once', async () => {
  // The failing command already reports a loss, so the exit of the browser that follows must not
  // add a second one.
  answers['Page.enable'] = () => Promise.reject(new Error('The browser has exited.'));
  const window = await openWindow();
  await wait(10);
  browser.emit('browser-gone', {});
  expect(gone).toHaveBeenCalledTimes(1);
  answers['Page.enable'] = () => ({});
  window.reload();
  await wait(10);
  // A reload sets the window running again, so each later crash counts anew.
  for (const losses of [2, 3]) {
    browser.emit('page-crashed', 'T', {});
    expect(gone).toHaveBeenCalledTimes(losses);
    window.reload();
    await wait(10);
  }
});

it('reopens when a page that hangs is reloaded', async () => {
  const window = await openWindow();
  const closed = vi.fn();
  window.on('closed', closed);
  // An answer that never comes makes the page look hung. The window waits a second for it, hence
  // the longer limit below.
  answers['Runtime.evaluate'] = () => new Promise(() => {});
  window.reload();
  await vi.waitFor(() => expect(asked).toContain('Page.crash'), 3000);
  browser.emit('window-closed', 'T');
  // The first closing arrives while the hung page is being ended, so it opens a second page and
  // emits nothing. Only the next one closes the window.
  expect([opened, closed.mock.calls]).toEqual([2, []]);
  await wait(10);
  browser.emit('window-closed', 'T');
  expect([opened, closed.mock.calls]).toEqual([2, [[]]]);
});
