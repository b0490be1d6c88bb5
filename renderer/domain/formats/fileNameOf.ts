const FORBIDDEN_CHARACTERS = /[<>:"/\\|?*\u0000-\u001f]/g;

/** A title as the name of a file, without an ending, that Windows, macOS and Linux all accept. */
export function fileNameOf(title: string): string {
  return title
    .trim()
    .replace(FORBIDDEN_CHARACTERS, '-')
    .replace(/[. ]+$/, '');
}
