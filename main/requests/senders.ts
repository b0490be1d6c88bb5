import { usableWindow, type MainProcessState } from '../MainProcessState';
import type { MessageSender } from '../shell/DesktopShell';

/** Whether the message comes from the main window's page or a frame inside it. */
export function isMainWindowSender(state: MainProcessState, sender: MessageSender): boolean {
  return sender.window === usableWindow(state);
}

/** Whether the message comes from the main window's page itself, not from a frame inside it. */
export function isMainFrameSender(state: MainProcessState, sender: MessageSender): boolean {
  return isMainWindowSender(state, sender) && sender.frame.parentId === null;
}
