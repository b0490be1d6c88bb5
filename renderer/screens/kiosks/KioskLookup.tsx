import KeyboardHideRounded from '@mui/icons-material/KeyboardHideRounded';
import KeyboardRounded from '@mui/icons-material/KeyboardRounded';
import SearchRounded from '@mui/icons-material/SearchRounded';
import CircularProgress from '@mui/material/CircularProgress';
import { alpha, useTheme } from '@mui/material/styles';
import { useRef, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { BibInput } from './useBibInput';

export interface KioskLookupProps {
  heading: string;
  fieldName: string;
  input: BibInput;
  isBusy?: boolean;
  isDisabled?: boolean;
  onSearch: () => void;
  onClear: () => void;
  onClearKey: () => void;
  note?: ReactNode;
}

const isTouchDevice = () => matchMedia('(pointer: coarse)').matches || 'ontouchstart' in window;

export function KioskLookup(props: KioskLookupProps) {
  const { heading, fieldName, input, isBusy, isDisabled, onSearch, onClear, onClearKey, note } = props;
  const { t } = useTranslation();
  const [hasKeypad, setHasKeypad] = useState(isTouchDevice);
  const field = useRef<HTMLInputElement>(null);
  const isSearchDisabled = isDisabled || isBusy || input.bib === '';

  function search(): void {
    onSearch();
    input.setIsSearched(true);
    selectBib();
  }

  /** Selects the bib, so that the next one replaces it. */
  function selectBib(): void {
    // On a tablet, focusing the field would open the tablet's own keyboard.
    if (!isTouchDevice() || document.activeElement === field.current) field.current?.select();
  }

  return (
    <div className="kiosk-lookup">
      <form
        className="panel"
        noValidate
        onSubmit={(event) => {
          event.preventDefault();
          search();
        }}
      >
        <header>
          <h2 className="one-line">{heading}</h2>
          <button type="button" className="big-button" onClick={() => setHasKeypad(!hasKeypad)}>
            {hasKeypad ? <KeyboardHideRounded /> : <KeyboardRounded />}
            {hasKeypad ? t('Hide keyboard') : t('Show keyboard')}
          </button>
        </header>
        <input
          ref={field}
          className="big-input"
          name={fieldName}
          type="tel"
          inputMode="numeric"
          // Some tablets need this to open the number pad. Letters are still accepted.
          pattern="[0-9]*"
          autoFocus
          autoComplete="off"
          autoCorrect="off"
          autoCapitalize="off"
          spellCheck={false}
          placeholder={t('kiosk.bibNumber')}
          aria-label={t('kiosk.bibNumber')}
          value={input.bib}
          onChange={(event) => input.type(event.target.value)}
          // A click deselects the bib, so the next one would be added to it.
          onClick={() => input.isSearched && input.type('')}
          // The browser does not submit the form on Enter while the search button is disabled.
          onKeyDown={({ key }) => key === 'Enter' && isSearchDisabled && search()}
        />
        <button className="big-button is-main" disabled={isSearchDisabled}>
          {isBusy ? <CircularProgress size="1.2em" color="inherit" /> : <SearchRounded />}
          {t('kiosk.search')}
        </button>
        <button
          type="button"
          className="big-button"
          onClick={() => {
            onClear();
            selectBib();
          }}
        >
          {t('Clear')}
        </button>
        <div className="kiosk-notice">
          {input.error ? (
            <p className="form-error" role="alert">
              {t(input.error.key, { bib: input.error.bib })}
            </p>
          ) : (
            note
          )}
        </div>
      </form>
      {hasKeypad && <Keypad input={input} onClearKey={onClearKey} />}
    </div>
  );
}

function Keypad({
  input: { bib, type, isSearched },
  onClearKey,
}: Pick<KioskLookupProps, 'input' | 'onClearKey'>) {
  const { error, info } = useTheme().palette;
  const key = (label: string, press: () => void, tint?: string) => (
    <button
      key={label}
      className={`big-button ${tint ? 'is-word' : ''}`}
      style={tint ? { color: tint, background: alpha(tint, 0.14) } : undefined}
      onClick={press}
    >
      {label}
    </button>
  );
  const digitKey = (digit: string) => key(digit, () => type(isSearched ? digit : bib + digit));
  return (
    <div className="kiosk-keypad">
      {[...'123456789'].map(digitKey)}
      {key('CLR', onClearKey, error.light)}
      {digitKey('0')}
      {key('DEL', () => type(bib.slice(0, -1)), info.light)}
    </div>
  );
}
