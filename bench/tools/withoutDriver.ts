import { once } from 'node:events';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import WebSocket from 'ws';

type Send = <Result>(method: string, params?: object) => Promise<Result>;

/**
 * Disconnects the browser driver during the work, because it gets a copy of every request and socket message. Large
 * copies would slow down the page. Afterwards, `page` can no longer be used.
 */
export async function withoutDriver<Result>(
  page: Page,
  profileFolder: string,
  work: (send: Send) => Promise<Result>,
): Promise<Result> {
  await page.context().browser()!.close();
  const portFile = join(profileFolder, 'browser', 'DevToolsActivePort');
  const list = await fetch(`http://127.0.0.1:${readFileSync(portFile, 'utf8').split('\n')[0]}/json/list`);
  const targets = (await list.json()) as { url: string; webSocketDebuggerUrl: string }[];
  const socket = new WebSocket(targets.find(({ url }) => url.includes('/page/'))!.webSocketDebuggerUrl);
  await once(socket, 'open');

  let lastId = 0;
  const send: Send = async <Answer>(method: string, params = {}) => {
    const id = ++lastId;
    socket.send(JSON.stringify({ id, method, params }));
    for (;;) {
      const [text] = (await once(socket, 'message')) as [Buffer];
      const answer = JSON.parse(text.toString()) as { id?: number; error?: object; result: Answer & object };
      if (answer.id !== id) continue;
      if (answer.error || 'exceptionDetails' in answer.result) throw new Error(text.toString());
      return answer.result;
    }
  };
  return work(send).finally(() => socket.close());
}
