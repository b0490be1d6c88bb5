import { COUNTRY_ALIASES } from './countries';

/** Ignores letter case, accents, blanks and punctuation. */
function normalizeCountryKey(text: string): string {
  return text
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f'’`´]/g, '')
    .replaceAll('&', ' and ')
    .replace(/[^a-z0-9]/g, '');
}

const codeByAlpha3 = new Map(Object.entries(COUNTRY_ALIASES).map(([code, { alpha3 }]) => [alpha3, code]));

/** A name that two countries share, such as "Congo", has the value null. */
const codeByName = new Map<string, string | null>();
for (const [code, { aliases }] of Object.entries(COUNTRY_ALIASES)) {
  for (const key of new Set(aliases.map(normalizeCountryKey))) {
    codeByName.set(key, codeByName.has(key) ? null : code);
  }
}

/** Accepts a country code or name. Returns the input itself if it matches no country. */
export function resolveCountryCode(value: unknown): string | null {
  const text = String(value ?? '').trim();
  if (text === '') return null;
  const code = text.toUpperCase();
  if (code in COUNTRY_ALIASES) return code;
  return codeByAlpha3.get(code) ?? codeByName.get(normalizeCountryKey(text)) ?? text;
}
