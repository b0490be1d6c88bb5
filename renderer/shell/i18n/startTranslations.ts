import { setDefaultOptions, type Locale } from 'date-fns';
import { enGB } from 'date-fns/locale/en-GB';
import { es } from 'date-fns/locale/es';
import { pt } from 'date-fns/locale/pt';
import i18next from 'i18next';
import LanguageDetector from 'i18next-browser-languagedetector';
import { initReactI18next } from 'react-i18next';
import { setPageLocale } from '../../domain/formats/pageLocale';
import { loadTranslationResources, translationResources } from './translationResources';

const dateLocales: Record<string, Locale> = { es, pt };

/** Starts with the texts of the first screen only. */
export function startTranslations(): void {
  i18next.on('languageChanged', (language) => {
    document.documentElement.lang = language;
    setPageLocale(language);
    setDefaultOptions({ locale: dateLocales[language.slice(0, 2)] ?? enGB });
  });
  void i18next
    .use(LanguageDetector)
    .use(initReactI18next)
    .init({
      resources: translationResources,
      fallbackLng: 'en',
      // Keys are whole sentences, in which "." and ":" are ordinary characters.
      keySeparator: false,
      nsSeparator: false,
      interpolation: { escapeValue: false },
      initAsync: false,
      showSupportNotice: false,
      detection: {
        order: ['querystring', 'cookie', 'localStorage', 'navigator', 'htmlTag'],
        lookupQuerystring: 'lng',
        caches: ['localStorage', 'cookie'],
      },
    });
}

let textsOfScreens: Promise<void> | undefined;

/** Components that load after the first screen wait for these texts. */
export function loadScreenTexts(): Promise<void> {
  textsOfScreens ??= loadTranslationResources().then((resources) => {
    for (const [language, { translation }] of Object.entries(resources)) {
      i18next.addResourceBundle(language, 'translation', translation);
    }
  });
  return textsOfScreens;
}
