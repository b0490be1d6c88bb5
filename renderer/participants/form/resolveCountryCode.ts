import { COUNTRY_ALIASES } from './countries';

/** Names compare without letter case, accents, blanks and punctuation. */
function normalizeCountryKey(text: string): string {
  return text
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f'’`´]/g, '')
    .replaceAll('&', ' and ')
    .replace(/[^a-z0-9]/g, '');
}

const codeByAlpha3 = new Map(Object.entries(COUNTRY_ALIASES).map(([code, { alpha3 }]) => [alpha3, code]));

/** A name that two countries share, such as "Congo", names neither. */
const codeByName = new Map<string, string | null>();
for (const [code, { aliases }] of Object.entries(COUNTRY_ALIASES)) {
  for (const key of new Set(aliases.map(normalizeCountryKey))) {
    codeByName.set(key, codeByName.has(key) ? null : code);
  }
}

/** The alpha-2 code that a text means: a code of two or three letters, or a name; else the text itself. */
export function resolveCountryCode(value: unknown): string | null {
  const text = String(value ?? '').trim();
  if (text === '') return null;
  const code = text.toUpperCase();
  if (code in COUNTRY_ALIASES) return code;
  return codeByAlpha3.get(code) ?? codeByName.get(normalizeCountryKey(text)) ?? text;
}
