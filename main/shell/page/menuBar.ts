import type { FromPage, MenuTexts } from '../pageMessages';

const STYLE = `
  nav { position: fixed; inset: 0 auto auto 0; z-index: 2147483647; display: flex; gap: 24px; padding: 12px 20px 16px;
    border-radius: 0 0 8px; background: #2c2c2c; color: #f2f2f2; font: 14px/1.4 system-ui, sans-serif;
    box-shadow: 0 4px 24px #000a }
  section { display: flex; flex-direction: column; min-width: 150px }
  h2 { margin: 0 0 6px; padding: 0 8px; font-size: 12px; color: #b5b5b5 }
  .chosen h2 { color: #fff }
  button { display: flex; justify-content: space-between; gap: 24px; padding: 5px 8px; border: 0; border-radius: 4px;
    background: none; color: inherit; font: inherit; text-align: left; cursor: pointer }
  button:hover, button:focus-visible { outline: 0; background: #3f5f8a }
  kbd { color: #b5b5b5; font: inherit }
  hr { width: 100%; border: 0; border-top: 1px solid #4a4a4a }
`;

const EDIT_ACTIONS = new Set(['undo:', 'redo:', 'cut:', 'copy:', 'selectAll:']);

const MODIFIERS = new Set(['Alt', 'Shift']);
const BUTTON_KEYS = new Set(['Enter', ' ', 'Tab']);
const STEPS: Record<string, number> = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 };

/** The Alt key opens the menu over the page, so it takes up no space. */
export class MenuBar {
  menu: MenuTexts = [];
  private host: HTMLElement | null = null;
  private focusBefore: Element | null = null;
  private chosenMenu: HTMLElement | null = null;
  private isAltAlone = false;

  constructor(private readonly post: (message: FromPage) => void) {
    // Runs before the page's own listeners, so that keys for an open menu do not reach the field behind it.
    window.addEventListener('keydown', (event) => this.takeKey(event), { capture: true });
    window.addEventListener('keyup', (event) => {
      if (event.key !== 'Alt' || !this.isAltAlone) return;
      this.isAltAlone = false;
      event.preventDefault();
      if (this.host) this.close();
      else this.open();
    });
    window.addEventListener('pointerdown', (event) => event.target !== this.host && this.close());
    window.addEventListener('blur', () => this.close());
  }

  private takeKey(event: KeyboardEvent): void {
    const { key, repeat } = event;
    if (!repeat) this.isAltAlone = key === 'Alt';
    const root = this.host?.shadowRoot;
    if (!root || MODIFIERS.has(key)) return;

    const buttons = [...root.querySelectorAll('button')];
    const focused = buttons.indexOf(root.activeElement as HTMLButtonElement);
    if (focused !== -1 && BUTTON_KEYS.has(key)) return;

    // The letter of an item works only after the letter of its menu. One stray key must not close the application.
    const marked = this.chosenMenu
      ? withLetter(this.chosenMenu.querySelectorAll('button'), key)
      : withLetter(root.querySelectorAll('section'), key);
    const step = STEPS[key];
    if (!step && !marked) return this.close();
    event.preventDefault();
    if (step) buttons.at((focused === -1 ? 0 : focused + step) % buttons.length)?.focus();
    else if (this.chosenMenu) marked?.click();
    else this.chooseMenu(marked!);
  }

  private chooseMenu(section: HTMLElement): void {
    this.chosenMenu = section;
    section.classList.add('chosen');
  }

  private open(): void {
    if (this.menu.length === 0) return;
    this.focusBefore = document.activeElement;
    this.host = document.createElement('tvk-menu');
    const root = this.host.attachShadow({ mode: 'open' });
    const style = Object.assign(document.createElement('style'), { textContent: STYLE });
    const bar = document.createElement('nav');
    bar.append(...this.menu.map(({ label, items }, menu) => this.drawMenu(label, items, menu)));
    // Keeps the focus on the text that an edit action applies to.
    bar.addEventListener('pointerdown', (event) => event.preventDefault());
    root.append(style, bar);
    document.body.append(this.host);
  }

  private close(): void {
    const hadFocus = this.host !== null && document.activeElement === this.host;
    this.host?.remove();
    this.host = null;
    this.chosenMenu = null;
    if (hadFocus) (this.focusBefore as HTMLElement | null)?.focus();
  }

  private drawMenu(label: string, items: MenuTexts[number]['items'], menu: number): HTMLElement {
    const section = document.createElement('section');
    section.dataset.letter = markedLetter(label).toLowerCase();
    section.appendChild(document.createElement('h2')).append(labelWithMark(label));
    items.forEach((item, position) => {
      if (item === 'separator') return section.append(document.createElement('hr'));
      const button = document.createElement('button');
      const accelerator = Object.assign(document.createElement('kbd'), {
        textContent: item.accelerator ?? '',
      });
      button.append(labelWithMark(item.label), accelerator);
      button.dataset.letter = markedLetter(item.label).toLowerCase();
      button.onclick = () => {
        this.close();
        const action = item.standardAction ?? '';
        if (EDIT_ACTIONS.has(action)) document.execCommand(action.slice(0, -1));
        else this.post({ type: 'menu-item', menu, item: position });
      };
      section.append(button);
    });
    return section;
  }
}

const withLetter = (elements: Iterable<HTMLElement>, key: string) =>
  [...elements].find(({ dataset }) => dataset.letter === key.toLowerCase());
const markedLetter = (label: string) => label.split('&')[1]?.[0] ?? '';

function labelWithMark(label: string): HTMLElement {
  const [before = '', after = ''] = label.split('&');
  const letter = Object.assign(document.createElement('u'), { textContent: markedLetter(label) });
  const text = document.createElement('span');
  text.append(before, letter, after.slice(1));
  return text;
}
