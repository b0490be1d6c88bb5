const BROWSER_KEYS = new Set(['F1', 'F3', 'F5', 'F7']);
const TOOL_KEYS_WITH_CONTROL = new Set(['c', 'i', 'j']);
const BROWSER_KEYS_WITH_CONTROL = new Set(['f', 'g', 'h', 'j', 'n', 'o', 'p', 'r', 's', 't', 'u']);

/** Disables browser commands that would reload the page and lose unsaved work, or open other pages. */
export function holdBrowserCommands(): void {
  window.addEventListener('keydown', (event) => isBrowserKey(event) && event.preventDefault());
  window.addEventListener('contextmenu', (event) => offersReload(event) && event.preventDefault());
}

function isBrowserKey({ key, ctrlKey, metaKey, shiftKey, altKey }: KeyboardEvent): boolean {
  // Some keyboards have special keys for reloading, going back and similar.
  if (BROWSER_KEYS.has(key) || key.startsWith('Browser')) return true;
  const opensTaskManager = shiftKey && key === 'Escape';
  const opensTools =
    key === 'F12' ||
    ((ctrlKey || metaKey) && (shiftKey || altKey) && TOOL_KEYS_WITH_CONTROL.has(key.toLowerCase()));
  // A development run loads the page from a server, and keeps the developer tools.
  const isServed = location.protocol.startsWith('http');
  if (opensTaskManager || (opensTools && !isServed)) return true;
  const clearsStorage = shiftKey && (key === 'Delete' || key === 'Backspace');
  return (ctrlKey || metaKey) && (clearsStorage || BROWSER_KEYS_WITH_CONTROL.has(key.toLowerCase()));
}

/** The context menus of input fields and selected text do not include "Reload". */
function offersReload({ target }: MouseEvent): boolean {
  if (!(target instanceof Element) || target.closest(':read-write')) return false;
  const selection = getSelection();
  return !selection?.toString() || !selection.containsNode(target, true);
}
