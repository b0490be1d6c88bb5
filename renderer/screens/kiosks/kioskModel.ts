export function resolveKioskLanguage(language: string | undefined): 'en' | 'es' | 'pt' {
  const code = language?.trim().toLowerCase().slice(0, 2);
  return code === 'es' || code === 'pt' ? code : 'en';
}

/** For example, NOT_STARTED becomes "Not Started". */
export function formatStatusLabel(status: string | null | undefined): string {
  const words = (status ?? '').trim().toLowerCase().split('_');
  return words.map((word) => word.charAt(0).toUpperCase() + word.slice(1)).join(' ');
}

export function joinTexts(...texts: (string | null | undefined)[]): string {
  return texts.flatMap((text) => text?.trim() || []).join(' ');
}
