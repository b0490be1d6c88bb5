/*
 * Passes links between the system and the page. A callback URL is both stored in the state and
 * sent to the page, so a page that missed the event can still fetch it. In the other direction,
 * only http and https links reach the browser.
 */
import { CALLBACK_SCHEME } from '../buildValues';
import { usableWindow, type MainProcessState } from '../MainProcessState';
import type { DesktopShell } from '../shell/DesktopShell';
import { sendToPage } from '../sendToPage';

export function findCallbackUrl(launchArguments: string[]): string | null {
  return launchArguments.find((argument) => argument.startsWith(`${CALLBACK_SCHEME}://`)) ?? null;
}

export function focusMainWindow(state: MainProcessState): void {
  const window = usableWindow(state);
  if (window?.isMinimized()) window.restore();
  window?.focus();
}

export function deliverCallbackUrl(state: MainProcessState, url: string): void {
  if (!url) return;
  // Must not depend on the sending below, which does nothing while there is no usable window.
  state.pendingCallbackUrl = url;
  focusMainWindow(state);
  sendToPage(state, 'oauth-callback-url', url);
}

export function consumeCallbackUrl(state: MainProcessState): string | null {
  const url = state.pendingCallbackUrl;
  // Clears the URL, so a second call gets null.
  state.pendingCallbackUrl = null;
  return url;
}

export async function openExternalUrl(
  shell: DesktopShell,
  text: string | undefined,
  kind: string | undefined,
  validateConnectorLink: (url: URL) => void,
): Promise<true> {
  // Text that is not a complete URL throws here, before anything is opened.
  const url = new URL(text ?? '');
  if (!['http:', 'https:'].includes(url.protocol)) {
    throw new Error('Only http and https URLs can be opened externally.');
  }
  if (kind === 'mcp-link' || url.hash.startsWith('#tvk-review=')) validateConnectorLink(url);
  await shell.openInBrowser(url.href);
  return true;
}
