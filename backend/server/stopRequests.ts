import type { EventEmitter } from 'node:events';
import type { Log } from '../log';

export interface ParentChannel extends Pick<EventEmitter, 'on'> {
  send?(message: object, sent: (error: Error | null) => void): boolean;
  exit(code: number): void;
  /** False once the application has exited. */
  connected?: boolean;
}

interface StoppableBackend {
  isTimingActive(): boolean;
  close(): Promise<void>;
}

interface StopRequest {
  type: string;
  requestId: string;
}

const isStopRequest = (message: unknown): message is StopRequest =>
  typeof message === 'object' &&
  message !== null &&
  (message as StopRequest).type === 'tvk-stop-for-account-profile';

/**
 * Ends this process when the application exits or asks to open another account's profile. Such a request is refused
 * while timing is active.
 */
export function handleStopRequests(channel: ParentChannel, backend: StoppableBackend, log: Log): void {
  const respond = (requestId: string, error?: string) =>
    new Promise((resolve) => {
      const message = { type: 'tvk-account-profile-stopped', requestId, ...(error && { error }) };
      channel.send?.(message, resolve);
    });

  const handleMessage = async (message: unknown) => {
    if (!isStopRequest(message)) return;
    if (backend.isTimingActive()) {
      await respond(message.requestId, 'ACCOUNT_PROFILE_TIMING_ACTIVE');
      return;
    }
    try {
      await backend.close();
    } catch (error) {
      log.error('closing failed', error);
      await respond(message.requestId, 'ACCOUNT_PROFILE_STORAGE_BUSY');
      return;
    }
    log.info('stopped for another account profile');
    await respond(message.requestId);
    channel.exit(0);
  };
  channel.on('message', (message: unknown) => void handleMessage(message));

  const closeAndExit = () => {
    log.info('the application is gone');
    backend.close().then(
      () => channel.exit(0),
      () => channel.exit(1),
    );
  };
  channel.on('disconnect', closeAndExit);
  // The application may have exited while this process was still starting.
  if (channel.connected === false) closeAndExit();
}
