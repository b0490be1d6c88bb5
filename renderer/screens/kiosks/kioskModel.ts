export function resolveKioskLanguage(language: string | undefined): 'en' | 'es' | 'pt' {
  const code = language?.trim().toLowerCase().slice(0, 2);
  return code === 'es' || code === 'pt' ? code : 'en';
}

/** NOT_STARTED reads "Not Started". */
export function formatStatusLabel(status: string | null | undefined): string {
  const words = (status ?? '').trim().toLowerCase().split('_');
  return words.map((word) => word.charAt(0).toUpperCase() + word.slice(1)).join(' ');
}

/** The texts that are there, trimmed and joined by a blank. */
export function joinTexts(...texts: (string | null | undefined)[]): string {
  return texts.flatMap((text) => text?.trim() || []).join(' ');
}
