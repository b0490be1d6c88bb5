import i18next, { type TFunction } from 'i18next';
import { expect, it } from 'vitest';
import { passingStatusExplanation } from '../../grids/columns/passingStatusExplanation';
import { semanticColors } from '../../ui/theme/semanticColors';
import type { Texts } from './texts';
import { translationTable } from './translationTable';

const areas = import.meta.glob<{ texts: Texts }>('./texts/**/*.ts', { eager: true });
const sources = import.meta.glob<string>(['../../**/*.{ts,tsx}', '!**/*.test.*', '!**/generated/**'], {
  eager: true,
  query: '?raw',
  import: 'default',
});

const keys = new Set(Object.values(areas).flatMap(({ texts }) => Object.keys(texts)));

it('uses the singular only for 1, even in languages that also use it for 0', async () => {
  const texts: Texts = {
    rows: { en: '{{count}} row', es: '{{count}} fila', pt: '{{count}} linha' },
    rows_plural: { en: '{{count}} rows', es: '{{count}} filas', pt: '{{count}} linhas' },
  };
  const resources = Object.fromEntries(
    (['en', 'es', 'pt'] as const).map((language) => [
      language,
      { translation: translationTable([texts], language) },
    ]),
  );
  const translations = i18next.createInstance({
    resources,
    lng: 'en',
    initAsync: false,
    showSupportNotice: false,
  });
  await translations.init();

  const read = (lng: string) => [0, 1, 2, 1_000_000].map((count) => translations.t('rows', { lng, count }));
  expect(read('en')).toEqual(['0 rows', '1 row', '2 rows', '1000000 rows']);
  expect(read('es')).toEqual(['0 filas', '1 fila', '2 filas', '1000000 filas']);
  expect(read('pt')).toEqual(['0 linhas', '1 linha', '2 linhas', '1000000 linhas']);
});

it('defines each key in only one file', () => {
  const fileOfKey = new Map<string, string>();
  for (const [file, { texts }] of Object.entries(areas)) {
    for (const [key, { en, es, pt }] of Object.entries(texts)) {
      expect(fileOfKey.get(key), `"${key}" of ${file} is also in another file`).toBeUndefined();
      fileOfKey.set(key, file);

      const known = placeholders(en ?? key);
      for (const text of [es, pt]) {
        const unknown = placeholders(text ?? '').filter((name) => !known.includes(name));
        expect(unknown, `placeholders of "${key}" that the English text lacks`).toEqual([]);
      }
    }
  }
});

function textsAfter(pattern: string, source: string): string[] {
  const text = String.raw`(?:'((?:\\'|[^'\n])+)'|"([^"\n]+)")`;
  return [...source.matchAll(new RegExp(pattern + text, 'g'))].map(
    ([, single, double]) => double ?? single!.replaceAll("\\'", "'"),
  );
}

it('contains every text that the code translates or shows in a toast', () => {
  const named = Object.values(sources).flatMap((source) =>
    textsAfter(String.raw`\b(?:t|show\w*Toast)\(\s*`, source),
  );
  expect(named.length).toBeGreaterThan(keys.size / 2);
  expect(named.filter((key) => !keys.has(key) && key !== 'TAVIK Korvel')).toEqual([]);
});

it('contains every label and title that the code defines in lookup tables and object properties', () => {
  // Live screens are in English, and the failure screen has its own translations.
  const isElsewhere = (file: string) => /\/(screens\/(?!manager)|failureTexts)/.test(file);
  const texts = Object.entries(sources).flatMap(([file, source]) =>
    isElsewhere(file)
      ? []
      : textsAfter(String.raw`\b(?:\w*[lL]abel|\w*[tT]itle|text|description|message)(?:: |=)`, source),
  );
  expect(texts.length).toBeGreaterThan(200);
  const isCode = (text: string) => /^[A-Z]+$|^[A-Z][a-z]+[A-Z]\w+$/.test(text);
  expect(texts.filter((text) => !isCode(text) && !keys.has(text))).toEqual([]);
});

it('contains an explanation for every passing status', () => {
  const t = ((key: string) => key) as TFunction;
  const explanations = Object.keys(semanticColors.passingStatusColors).flatMap((status) =>
    [-1, 1].map((millis) => passingStatusExplanation(status, millis, t)),
  );
  expect(explanations.filter((key) => !keys.has(key))).toEqual([]);
});

it.each([
  ['es', 'pasada', /\bpasos?\b/i],
  ['pt', 'corrida', /\bprovas?\b/i],
  ['pt', 'situação', /\bstatus\b/i],
  ['pt', 'a parcial', /\b(o|do|no|neste|os|dos|nos) parcia(l|is)\b/i],
] as const)('always uses the same word for the same thing: in %s, "%s"', (language, _word, otherWord) => {
  const texts = Object.values(areas).flatMap((area) => Object.values(area.texts));
  const shown = texts.map((text) => (text[language] ?? '').replace(/{{\w+}}/g, ''));
  expect(shown.filter((text) => otherWord.test(text))).toEqual([]);
});

function placeholders(text: string): string[] {
  return text.match(/{{\w+}}/g) ?? [];
}
