import CircularProgress from '@mui/material/CircularProgress';
import { useEffect, useRef, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { BrandLine } from '../parts/BrandLine';
import { Flag } from '../parts/Flag';
import { ScreenRoot, type ScreenRootProps } from '../parts/ScreenRoot';
import './kiosk.css';
import { KioskLookup, type KioskLookupProps } from './KioskLookup';
import { resolveKioskLanguage } from './kioskModel';

const KIOSK_LANGUAGES = [
  { code: 'en', country: 'us' },
  { code: 'es', country: 'es' },
  { code: 'pt', country: 'pt' },
];

interface KioskFrameProps extends Pick<ScreenRootProps, 'entry' | 'name'> {
  title: ReactNode;
  subtitle: string;
  chips?: ReactNode;
  lookup: KioskLookupProps;
  hint: string;
  /** The kiosk keeps its state under the overlay. */
  overlay?: ReactNode;
  /** The kiosk scrolls to the result panel whenever this object changes. */
  found: object | null | undefined;
  children: ReactNode;
}

export function KioskFrame({
  title,
  subtitle,
  chips,
  lookup,
  hint,
  overlay,
  found,
  children,
  ...root
}: KioskFrameProps) {
  const { t } = useTranslation();
  const panel = useRef<HTMLElement>(null);
  useEffect(() => {
    // On an upright tablet, the result panel is below the keypad and may not be visible.
    if (found) panel.current?.firstElementChild?.scrollIntoView({ behavior: 'smooth', block: 'nearest' });
  }, [found]);

  return (
    <ScreenRoot {...root}>
      <div className="kiosk" style={overlay ? { visibility: 'hidden' } : undefined}>
        <header className="kiosk-header">
          <BrandLine texts={[t('Tavik kiosk'), t('This event runs on Tavik technology')]} />
          <LanguageButtons />
        </header>
        <div className="kiosk-title">
          <h1 className="figures">{title}</h1>
          <p className="one-line">{subtitle}</p>
          {chips}
        </div>
        <KioskLookup {...lookup} />
        <section ref={panel} className="kiosk-result panel" aria-live="polite">
          {children || (
            <div className="kiosk-waiting">
              {lookup.isBusy ? (
                <CircularProgress color="inherit" />
              ) : (
                <>
                  <h2 className="figures">{t('Ready to search')}</h2>
                  <p>{hint}</p>
                </>
              )}
            </div>
          )}
        </section>
      </div>
      {overlay}
    </ScreenRoot>
  );
}

function LanguageButtons() {
  const { i18n } = useTranslation();
  const language = resolveKioskLanguage(i18n.resolvedLanguage ?? i18n.language);
  return KIOSK_LANGUAGES.map(({ code, country }) => (
    <button
      key={code}
      className="big-button kiosk-language"
      aria-pressed={code === language}
      onClick={() => void i18n.changeLanguage(code)}
    >
      <Flag country={country} />
      {code.toUpperCase()}
    </button>
  ));
}
