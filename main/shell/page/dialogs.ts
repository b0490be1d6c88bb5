/** Pages of the window layer's own dialogs. Each function resolves with the operator's choice. */

export interface MessageBoxPage {
  type: 'error' | 'warning' | 'info';
  title: string;
  message: string;
  detail: string;
  buttons: string[];
  /**
   * Position in `buttons` of the one that gets the focus when the operator first presses Tab.
   */
  defaultId: number;
  /**
   * The result when the operator presses Escape.
   */
  cancelId: number;
}

/** A key that was pressed in a dialog but is meant for the window behind it. */
export interface PassedKey {
  key: string;
  code: string;
  keyCode: number;
  shiftKey: boolean;
  /** Milliseconds since 1970. A typed bib gets the time of its Enter key. */
  pressedAt: number;
}

/** Set before the script of a dialog's page runs. */
interface DialogGlobals {
  /**
   * Key presses from before the box was drawn. showMessageBox empties this list and passes them on
   * in order.
   */
  typed?: KeyboardEvent[];
  /**
   * Takes a PassedKey as JSON text.
   */
  passKey?: (key: string) => void;
}

export interface FilePage {
  title: string;
  folder: string;
  /** The parent folders, the topmost first, as [name, path]. */
  trail: [string, string][];
  /**
   * Shortcuts as [label, path], shown above the trail.
   */
  places: [string, string][];
  entries: { name: string; isFolder: boolean }[];
  /** Null if the operator chooses an existing file. */
  fileName: string | null;
  note: string;
  texts: { accept: string; cancel: string; name: string; empty: string };
}

/**
 * A folder means that the operator wants to look there, so the caller has to show another page. A
 * file is the final choice, as the text of the name field and not a full path. Null means
 * cancelled.
 */
export type FileChoice = { folder: string; fileName: string | null } | { file: string } | null;

const STYLE = `
  * { box-sizing: border-box }
  html { color-scheme: dark; font: 14px/1.45 system-ui, sans-serif }
  body { margin: 0; background: #1e1e1e; color: #f2f2f2; overflow: hidden }
  main { display: flex; flex-direction: column; gap: 12px; padding: 20px }
  h1 { margin: 0; font-size: 16px; font-weight: 600 }
  h1::before { content: var(--mark); display: inline-block; width: 24px; margin-right: 12px; border-radius: 12px;
    background: var(--tone); color: #111; text-align: center }
  p { margin: 0; white-space: pre-wrap; overflow-wrap: anywhere }
  footer { display: flex; justify-content: flex-end; gap: 8px; margin-top: 8px; flex-wrap: wrap }
  button, input { font: inherit; color: inherit; border: 1px solid #666; border-radius: 4px; background: #2c2c2c }
  button { padding: 6px 16px; cursor: pointer }
  button:hover { background: #3a3a3a }
  :focus-visible { outline: 2px solid #6cb6ff; outline-offset: 1px }
  nav { display: flex; flex-wrap: wrap; gap: 4px }
  nav button { padding: 2px 8px }
  ul { height: 300px; margin: 0; padding: 4px; overflow: auto; list-style: none; border: 1px solid #555 }
  li button { width: 100%; border: 0; background: none; text-align: left; padding: 4px 8px }
  li button[aria-pressed=true] { background: #264f78 }
  label { display: flex; align-items: center; gap: 12px }
  input { flex: 1; padding: 6px 8px }
`;

/**
 * The marks include their own quotes, because they become values of the CSS property `content`.
 */
const MARKS = { error: ['"✕"', '#f47174'], warning: ['"!"', '#ffc14d'], info: ['"i"', '#6cb6ff'] } as const;

type Child = Node | string;

function element<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  properties: Partial<HTMLElementTagNameMap[Tag]> = {},
  ...children: Child[]
): HTMLElementTagNameMap[Tag] {
  // Sets properties rather than attributes, so handlers can be passed as functions. Strings are
  // appended as text nodes, so markup in a file name or message is shown literally.
  const created = Object.assign(document.createElement(tag), properties);
  created.append(...children);
  return created;
}

function button(label: string, onclick: () => void): HTMLButtonElement {
  return element('button', { type: 'button', onclick }, label);
}

function draw(title: string, ...children: Child[]): void {
  document.title = title;
  // This also removes the title element that the previous assignment filled, so a new one is
  // added.
  document.head.replaceChildren(element('title', {}, title), element('style', {}, STYLE));
  document.body.replaceChildren(element('main', {}, ...children));
}

/**
 * Waits for a frame, then adds the window's own borders to the height of the content. With an
 * outer height of 640, an inner height of 600 and content of 210.4, the result is 40 + 211 = 251.
 */
export async function neededHeight(): Promise<number> {
  await new Promise(requestAnimationFrame);
  return (
    outerHeight - innerHeight + Math.ceil(document.querySelector('main')!.getBoundingClientRect().height)
  );
}

export function showMessageBox(box: MessageBoxPage): Promise<number> {
  return new Promise((resolve) => {
    const buttons = box.buttons.map((label, position) => button(label, () => resolve(position)));
    const heading = element('h1', {}, box.message);
    heading.style.setProperty('--mark', MARKS[box.type][0]);
    heading.style.setProperty('--tone', MARKS[box.type][1]);
    draw(box.title, heading, element('p', {}, box.detail), element('footer', {}, ...buttons));
    // The box may open while the operator is typing bibs. Until they press Tab, all keys go to the window behind it.
    const { typed = [] } = globalThis as DialogGlobals;
    // Earlier keys go out before the handler below is set, so the window behind gets them in the
    // order of typing.
    typed.splice(0).forEach(passKey);
    globalThis.onkeydown = (event) => {
      if (event.key === 'Escape') resolve(box.cancelId);
      // Once a button has the focus, keys work in the dialog as usual, for example Enter presses
      // the button.
      if (document.activeElement !== document.body) return;
      if (event.key === 'Tab') buttons[box.defaultId]?.focus();
      else passKey(event);
      // Without this, the browser would also handle Tab itself and move the focus on from the
      // default button.
      event.preventDefault();
    };
  });
}

/**
 * Shortcuts and the dialog's own keys stay here. Shift is let through, since it belongs to
 * ordinary typing.
 */
function passKey({ key, code, keyCode, shiftKey, ctrlKey, altKey, metaKey, timeStamp }: KeyboardEvent): void {
  if (ctrlKey || altKey || metaKey || key === 'Escape' || key === 'Tab') return;
  // `timeStamp` counts from the page's time origin, so the sum is a clock time: 1,700,000,000,000
  // + 2,500 gives 1,700,000,002,500. A key from `typed` keeps the time at which it was pressed,
  // not that of its passing.
  const passed: PassedKey = { key, code, keyCode, shiftKey, pressedAt: performance.timeOrigin + timeStamp };
  (globalThis as DialogGlobals).passKey?.(JSON.stringify(passed));
}

/**
 * Shows one folder and resolves once. Entering another folder ends this page too, instead of
 * redrawing it.
 */
export function showFilePage(page: FilePage): Promise<FileChoice> {
  return new Promise((resolve) => {
    const isSaving = page.fileName !== null;
    const name = element('input', { value: page.fileName ?? '', required: true });
    // While saving, the name typed so far goes along, so that the next page can show it again.
    const goTo = (folder: string) => resolve({ folder, fileName: isSaving ? name.value : null });
    // A blank name does nothing, and the dialog stays open.
    const accept = () => name.value.trim() && resolve({ file: name.value.trim() });

    const entries = page.entries.map((entry) => {
      const row = button(`${entry.isFolder ? '📁' : '📄'} ${entry.name}`, () => {
        if (entry.isFolder) return goTo(joinPath(page.folder, entry.name));
        name.value = entry.name;
        // `list` is assigned further down, but this runs only on a click, when it exists.
        // Comparing with `row` leaves one entry highlighted.
        for (const other of list.querySelectorAll('button')) other.ariaPressed = String(other === row);
      });
      // The clicks of a double-click come first, so the name is already filled in. For a folder,
      // they have already resolved the promise.
      row.ondblclick = () => entry.isFolder || accept();
      return element('li', {}, row);
    });
    const list = element('ul', {}, ...(entries.length > 0 ? entries : [page.texts.empty]));
    const links = (places: [string, string][]) =>
      places.map(([label, path]) => button(label, () => goTo(path)));

    draw(
      page.title,
      element('nav', {}, ...links(page.places)),
      element('nav', {}, ...links(page.trail)),
      list,
      element('label', {}, page.texts.name, name),
      element('p', {}, page.note),
      element(
        'footer',
        {},
        button(page.texts.cancel, () => resolve(null)),
        button(page.texts.accept, accept),
      ),
    );
    document.onkeydown = ({ key, target }) => {
      if (key === 'Escape') resolve(null);
      // Limited to the name field, because Enter on a focused button already clicks it, and that
      // may be Cancel.
      if (key === 'Enter' && target === name) accept();
    };
    name.focus();
    // Selects the name up to its first dot, so typing replaces it but keeps the extension: in
    // "results.csv", characters 0 to 7 are selected.
    name.setSelectionRange(0, name.value.indexOf('.') === -1 ? name.value.length : name.value.indexOf('.'));
  });
}

/**
 * A root folder already ends with its separator, so "/" and "races" give "/races", while "/home"
 * and "races" give "/home/races".
 */
function joinPath(folder: string, name: string): string {
  const separator = folder.includes('\\') ? '\\' : '/';
  return folder.endsWith(separator) ? folder + name : folder + separator + name;
}
