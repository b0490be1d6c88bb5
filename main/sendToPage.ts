import type { BridgeEvents } from './bridge/channels';
import { usableWindow, type MainProcessState } from './MainProcessState';

/** Sends an event to the main window's page. Returns the error if that fails, otherwise null. */
export function sendToPage<Channel extends keyof BridgeEvents>(
  state: MainProcessState,
  channel: Channel,
  ...payload: Parameters<BridgeEvents[Channel]>
): unknown {
  try {
    usableWindow(state)?.send(channel, ...payload);
    return null;
  } catch (error) {
    return error;
  }
}
