import i18next from 'i18next';
import { beforeAll, describe, expect, it } from 'vitest';
import { decimalText, pageLocale } from '../../domain/formats/pageLocale';
import { startTranslations } from './startTranslations';

describe('translations', () => {
  beforeAll(() => {
    startTranslations();
    const add = (language: string, texts: Record<string, string>) =>
      i18next.addResources(language, 'translation', texts);
    add('en', { 'a.dotted: key': 'Dotted', 'only english': 'Only English' });
    add('es', { icon: '', 'trailing ': 'con blanco' });
  });

  it.each([
    ['es', 'Cancel', 'Cancelar'],
    ['es-AR', 'Cancel', 'Cancelar'],
    ['pt-BR', 'Save', 'Salvar'],
    ['fr', 'Cancel', 'Cancel'],
    ['fr', 'a.dotted: key', 'Dotted'],
    ['es', 'only english', 'Only English'],
    ['es', 'icon', ''],
    ['es', 'trailing', 'trailing'],
    ['es', 'AN_UNKNOWN_CODE: 7', 'AN_UNKNOWN_CODE: 7'],
  ])('in %s, translates %j as %j', async (language, key, text) => {
    await i18next.changeLanguage(language);
    expect(i18next.t(key)).toBe(text);
  });

  it.each([
    ['es-AR', '12,5'],
    ['pt', '12,5'],
    ['en-US', '12.5'],
    ['de', '12.5'],
  ])('in %s, formats numbers like %s and uses the 24-hour clock', async (language, text) => {
    await i18next.changeLanguage(language);
    expect(decimalText(12.5, 1)).toBe(text);
    const afternoon = new Date('2025-05-01T14:15:30');
    expect(afternoon.toLocaleTimeString(pageLocale())).toBe('14:15:30');
  });

  it('inserts values into placeholders without escaping special characters', async () => {
    await i18next.changeLanguage('en');
    expect(i18next.t('Hello {{name}}', { name: 'Łukasz & <Co>' })).toBe('Hello Łukasz & <Co>');
    expect(i18next.t('some.key', { defaultValue: 'Add for {{label}}', label: 'x' })).toBe('Add for x');
  });
});
