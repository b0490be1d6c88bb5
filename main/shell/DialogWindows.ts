import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { homedir } from 'node:os';
import { basename, dirname, join, parse, resolve } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { BrowserPage } from './BrowserProcess';
import type { FileDialog, MessageBox } from './DesktopShell';
import type { InstalledBrowser } from './InstalledBrowser';
import type { FileChoice, FilePage, MessageBoxPage, PassedKey } from './page/dialogs';
import { drivesAndVolumes } from './systemFolders';

const EMPTY_PAGE =
  'data:text/html,<!doctype html><title>TVK</title><html style="background:%231e1e1e">' +
  '<script>typed=[];onkeydown=(event)=>typed.push(event)</script>';
const MESSAGE_BOX_WIDTH = 560;
const FILE_DIALOG_WIDTH = 680;
const FIRST_HEIGHT = 260;
const LOAD_CHECK_MS = 20;

const TEXTS = {
  en: {
    save: 'Save',
    open: 'Open',
    cancel: 'Cancel',
    name: 'File name',
    empty: 'Nothing to show here',
    home: 'Home',
    replace: 'This file exists already. Choose "Save" again to replace it.',
    missing: 'There is no such file here.',
    unreadable: 'This folder cannot be read.',
  },
  es: {
    save: 'Guardar',
    open: 'Abrir',
    cancel: 'Cancelar',
    name: 'Nombre del archivo',
    empty: 'No hay nada que mostrar',
    home: 'Inicio',
    replace: 'Este archivo ya existe. Elige "Guardar" otra vez para reemplazarlo.',
    missing: 'Aquí no existe ese archivo.',
    unreadable: 'No se puede leer esta carpeta.',
  },
  pt: {
    save: 'Salvar',
    open: 'Abrir',
    cancel: 'Cancelar',
    name: 'Nome do arquivo',
    empty: 'Nada para mostrar aqui',
    home: 'Início',
    replace: 'Este arquivo já existe. Escolha "Salvar" novamente para substituí-lo.',
    missing: 'Esse arquivo não existe aqui.',
    unreadable: 'Não é possível ler esta pasta.',
  },
};

/** The window that a dialog opens over. That window may still be opening. */
interface WindowPlace {
  readonly targetId: string | undefined;
  focus(): void;
  pressKey(key: PassedKey): void;
}

interface DialogPlace {
  window: BrowserPage;
  width: number;
  over: WindowPlace | undefined;
}

/** Each dialog is a small window of the same browser. */
export class DialogWindows {
  private readonly open = new Set<BrowserPage>();
  private lastNumber = 0;

  constructor(
    private readonly browser: InstalledBrowser,
    private readonly pageScripts: string,
    private readonly locale: string,
  ) {}

  async showMessageBox(box: MessageBox, over?: WindowPlace): Promise<number> {
    const { signal, ...page } = box;
    const answer = await this.withWindow(
      signal,
      async (window) => {
        const { session } = window;
        session.onEvent('Runtime.bindingCalled', ({ payload }) =>
          over?.pressKey(JSON.parse(payload) as PassedKey),
        );
        await Promise.all([
          session.send('Runtime.enable'),
          session.send('Runtime.addBinding', { name: 'passKey' }),
        ]);
        const place = { window, width: MESSAGE_BOX_WIDTH, over };
        return this.ask<MessageBoxPage, number>(place, 'showMessageBox', page);
      },
      over,
    );
    return answer ?? box.cancelId;
  }

  showSaveDialog(dialog: FileDialog, over?: WindowPlace): Promise<string | null> {
    const proposed = resolve(homedir(), dialog.defaultPath ?? `file.${dialog.filter.extension}`);
    return this.chooseFile(dialog, dirname(proposed), basename(proposed), over);
  }

  showOpenDialog(dialog: FileDialog, over?: WindowPlace): Promise<string | null> {
    return this.chooseFile(dialog, dialog.defaultPath ?? homedir(), null, over);
  }

  raise(): void {
    for (const { session } of this.open) void session.send('Page.bringToFront').catch(() => {});
  }

  private chooseFile(
    dialog: FileDialog,
    startFolder: string,
    proposedName: string | null,
    over: WindowPlace | undefined,
  ): Promise<string | null> {
    return this.withWindow(undefined, async (window) => {
      const place = { window, width: FILE_DIALOG_WIDTH, over };
      const texts = this.texts();
      const isSaving = proposedName !== null;
      const places: FilePage['places'] = [[texts.home, homedir()], ...(await drivesAndVolumes())];
      let folder = nearestFolder(startFolder);
      let fileName = proposedName;
      let note = '';
      let toReplace = '';

      for (;;) {
        const { entries, isReadable } = listFolder(folder, dialog.filter.extension);
        const page: FilePage = {
          title: dialog.title,
          folder,
          trail: trailOf(folder),
          places,
          entries,
          fileName,
          note:
            note || (isReadable ? `${dialog.filter.name} (*.${dialog.filter.extension})` : texts.unreadable),
          texts: { ...texts, accept: isSaving ? texts.save : texts.open },
        };
        const choice = await this.ask<FilePage, FileChoice>(place, 'showFilePage', page);
        note = '';
        if (!choice) return null;
        if ('folder' in choice) {
          ({ folder, fileName } = choice);
          continue;
        }
        // The operator can also type or paste a complete path, even the path of a folder.
        const typed = resolve(folder, choice.file);
        const path = isSaving ? withExtension(typed, dialog.filter.extension) : typed;
        const chosenFolder = [typed, path].find(isFolder);
        if (chosenFolder) {
          [folder, fileName] = [chosenFolder, proposedName];
        } else if (isSaving && existsSync(path) && toReplace !== path) {
          [toReplace, folder, fileName, note] = [path, dirname(path), basename(path), texts.replace];
        } else if (!isSaving && !existsSync(path)) {
          [fileName, note] = [choice.file, texts.missing];
        } else {
          return path;
        }
      }
    });
  }

  /** Returns null if the operator or the signal closes the window. */
  private async withWindow<Answer>(
    signal: AbortSignal | undefined,
    work: (window: BrowserPage) => Promise<Answer>,
    focused?: WindowPlace,
  ): Promise<Answer | null> {
    if (signal?.aborted) return null;
    const pageScripts = readFileSync(this.pageScripts, 'utf8');
    const window = await this.browser.openWindow(`${EMPTY_PAGE}#${++this.lastNumber}`, {
      width: MESSAGE_BOX_WIDTH,
      height: FIRST_HEIGHT,
    });
    // Until the dialog can forward key presses, the window behind it keeps the focus. A window that was lost in a crash
    // is not focused, because focusing would open it again.
    if (focused?.targetId) focused.focus();
    const close = () => this.browser.closeWindow(window.targetId);
    const abort = () => void close();
    signal?.addEventListener('abort', abort);
    if (signal?.aborted) abort();

    const draw = async () => {
      await emptyPageLoaded(window);
      const expression = `${pageScripts};pageScripts.holdBrowserCommands()`;
      await window.session.send('Runtime.evaluate', { expression });
      return work(window);
    };
    try {
      return await Promise.race([draw(), this.browser.windowGone(window.targetId)]);
    } catch (error) {
      if (await this.browser.hasWindow(window.targetId)) throw error;
      // The window closed while a command was pending.
      return null;
    } finally {
      signal?.removeEventListener('abort', abort);
      this.open.delete(window);
      await close();
    }
  }

  private async ask<Page, Answer>(
    { window, width, over }: DialogPlace,
    script: 'showMessageBox' | 'showFilePage',
    page: Page,
  ): Promise<Answer> {
    const { session, targetId } = window;
    const answer = session.send('Runtime.evaluate', {
      expression: `pageScripts.${script}(${JSON.stringify(page)})`,
      awaitPromise: true,
      returnByValue: true,
    });
    answer.catch(() => {});
    // The text's height is known only at the final width, so this takes two passes.
    const expression = 'pageScripts.neededHeight()';
    for (let pass = 1; pass <= 2; pass++) {
      const { result } = await session.send('Runtime.evaluate', { expression, awaitPromise: true });
      await this.browser.placeWindow(targetId, { width, height: result.value as number }, over?.targetId);
    }
    this.open.add(window);
    this.raise();
    return (await answer).result.value as Answer;
  }

  private texts(): (typeof TEXTS)['en'] {
    const language = this.locale.slice(0, 2).toLowerCase();
    return language === 'es' || language === 'pt' ? TEXTS[language] : TEXTS.en;
  }
}

/** The window's first page may still be loading, and would erase anything drawn too early. */
async function emptyPageLoaded({ session }: BrowserPage): Promise<void> {
  const expression = `document.title === 'TVK' && document.readyState === 'complete'`;
  for (;;) {
    const { result } = await session.send('Runtime.evaluate', { expression });
    if (result.value) return;
    await wait(LOAD_CHECK_MS);
  }
}

function isFolder(path: string): boolean {
  try {
    return statSync(path).isDirectory();
  } catch {
    return false;
  }
}

function withExtension(name: string, extension: string): string {
  return name.toLowerCase().endsWith(`.${extension}`) ? name : `${name}.${extension}`;
}

function nearestFolder(path: string): string {
  if (isFolder(path)) return path;
  return dirname(path) === path ? homedir() : nearestFolder(dirname(path));
}

function trailOf(folder: string): [string, string][] {
  const { root } = parse(folder);
  const above: [string, string][] = folder === root ? [] : trailOf(dirname(folder));
  return [...above, [basename(folder) || root, folder]];
}

/** Omits hidden files. Folders and files are each sorted by name. */
function listFolder(
  folder: string,
  extension: string,
): { entries: FilePage['entries']; isReadable: boolean } {
  try {
    const entries = readdirSync(folder)
      .filter((name) => !name.startsWith('.'))
      .map((name) => ({ name, isFolder: isFolder(join(folder, name)) }))
      .filter(({ name, isFolder }) => isFolder || name.toLowerCase().endsWith(`.${extension}`))
      .sort((a, b) => Number(b.isFolder) - Number(a.isFolder) || a.name.localeCompare(b.name));
    return { entries, isReadable: true };
  } catch {
    return { entries: [], isReadable: false };
  }
}
