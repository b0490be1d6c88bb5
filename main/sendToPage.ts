import type { BridgeEvents } from './bridge/channels';
import { usableWindow, type MainProcessState } from './MainProcessState';

/** Returns the error if the event cannot be sent. */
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
