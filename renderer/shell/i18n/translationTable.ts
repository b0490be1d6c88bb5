import type { Language, Texts } from './texts';

const PLURAL_ENDING = '_plural';
// The library chooses a plural form by the grammar of each language. This page uses the singular only for 1.
const PLURAL_FORMS = ['_zero', '_two', '_few', '_many', '_other'];

/** Leaves out keys without a translation, because the English text is then shown. */
export function translationTable(areas: Texts[], language: Language): Record<string, string> {
  const table: Record<string, string> = {};
  for (const texts of areas) {
    for (const [key, text] of Object.entries(texts)) {
      if (text[language] != null) table[key] = text[language];
    }
  }
  addPluralForms(table);
  return table;
}

function addPluralForms(table: Record<string, string>): void {
  for (const [key, plural] of Object.entries(table)) {
    if (!key.endsWith(PLURAL_ENDING)) continue;
    const singularKey = key.slice(0, -PLURAL_ENDING.length);
    table[`${singularKey}_one`] = table[singularKey] ?? plural;
    for (const form of PLURAL_FORMS) table[singularKey + form] = plural;
  }
}
