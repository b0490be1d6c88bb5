const FORBIDDEN_CHARACTERS = /[<>:"/\\|?*\u0000-\u001f]/g;

/** Returns a file name that Windows, macOS and Linux accept, without an extension. */
export function fileNameOf(title: string): string {
  return title
    .trim()
    .replace(FORBIDDEN_CHARACTERS, '-')
    .replace(/[. ]+$/, '');
}
