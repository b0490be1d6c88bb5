import { usableWindow, type MainProcessState } from '../MainProcessState';
import type { MessageSender } from '../shell/DesktopShell';

/** Includes frames inside the page. */
export function isMainWindowSender(state: MainProcessState, sender: MessageSender): boolean {
  return sender.window === usableWindow(state);
}

/** Excludes frames inside the page. */
export function isMainFrameSender(state: MainProcessState, sender: MessageSender): boolean {
  return isMainWindowSender(state, sender) && sender.frame.parentId === null;
}
