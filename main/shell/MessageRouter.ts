/*
 * Passes messages from the page to handlers registered by channel name. Requests and notices have
 * separate tables, so the same channel name can be used in both. A request results in an answer or
 * a failure that carries the request's id, while a notice results in null.
 */
import type { MessageSender, ShellMessages } from './DesktopShell';
import type { FromPage, ToPage } from './pageMessages';

type Handler = (sender: MessageSender, ...payload: never[]) => unknown;

export class MessageRouter implements ShellMessages {
  private readonly requests = new Map<string, Handler>();
  private readonly notices = new Map<string, Handler>();

  onRequest(channel: string, handler: Handler): void {
    this.requests.set(channel, handler);
  }

  onNotice(channel: string, handler: Handler): void {
    this.notices.set(channel, handler);
  }

  ignoreNotices(): void {
    this.notices.clear();
  }

  async receive(
    sender: MessageSender,
    message: FromPage & { type: 'request' | 'notice' },
  ): Promise<ToPage | null> {
    const payload = message.payload as never[];
    if (message.type === 'notice') {
      this.notices.get(message.channel)?.(sender, ...payload);
      return null;
    }
    const { id, channel } = message;
    const handler = this.requests.get(channel);
    if (!handler) return { type: 'failure', id, message: `This application does not answer "${channel}".` };
    // Awaiting inside the try turns a handler's rejected promise into a failure message, just like
    // an exception that it throws directly.
    try {
      return { type: 'answer', id, value: await handler(sender, ...payload) };
    } catch (error) {
      return { type: 'failure', id, message: error instanceof Error ? error.message : String(error) };
    }
  }
}
