import KeyboardHideRounded from '@mui/icons-material/KeyboardHideRounded';
import KeyboardRounded from '@mui/icons-material/KeyboardRounded';
import SearchRounded from '@mui/icons-material/SearchRounded';
import CircularProgress from '@mui/material/CircularProgress';
import { alpha, useTheme } from '@mui/material/styles';
import { useState, type ReactNode, type SubmitEvent } from 'react';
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

  function submit(event: SubmitEvent): void {
    event.preventDefault();
    onSearch();
  }

  return (
    <div className="kiosk-lookup">
      <form className="panel" noValidate onSubmit={submit}>
        <header>
          <h2 className="one-line">{heading}</h2>
          <button type="button" className="big-button" onClick={() => setHasKeypad(!hasKeypad)}>
            {hasKeypad ? <KeyboardHideRounded /> : <KeyboardRounded />}
            {hasKeypad ? t('Hide keyboard') : t('Show keyboard')}
          </button>
        </header>
        <input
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
          // The browser does not submit the form on Enter while the search button is disabled.
          onKeyDown={({ key }) => key === 'Enter' && input.bib === '' && onSearch()}
        />
        <button className="big-button is-main" disabled={isDisabled || isBusy || input.bib === ''}>
          {isBusy ? <CircularProgress size="1.2em" color="inherit" /> : <SearchRounded />}
          {t('kiosk.search')}
        </button>
        <button type="button" className="big-button" onClick={onClear}>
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

function Keypad({ input: { bib, type }, onClearKey }: Pick<KioskLookupProps, 'input' | 'onClearKey'>) {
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
  const digitKey = (digit: string) => key(digit, () => type(bib + digit));
  return (
    <div className="kiosk-keypad">
      {[...'123456789'].map(digitKey)}
      {key('CLR', onClearKey, error.light)}
      {digitKey('0')}
      {key('DEL', () => type(bib.slice(0, -1)), info.light)}
    </div>
  );
}
