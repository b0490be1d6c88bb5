/*
 * Shows the form that asks for a screen's access code. It keeps only the typed text; the parent
 * checks the code and passes the error text back in.
 */
import LockRounded from '@mui/icons-material/LockRounded';
import { useState, type ReactNode, type SubmitEvent } from 'react';
import { describeScreenLock, resolveScreenTitle } from './screenLock';

interface ScreenLockOverlayProps {
  screenType: string | null | undefined;
  screenToken: string | undefined;
  /**
   * An empty string means that there is no error; any other text also marks the field as invalid.
   */
  error: string;
  isDisabled?: boolean;
  buttonText?: string;
  /** Called with the typed code, without surrounding spaces. */
  onSubmit: (code: string) => void;
  /**
   * Runs on every change of the field, so the parent can clear an error that belongs to the
   * previous code.
   */
  onType: () => void;
  children?: ReactNode;
}

export function ScreenLockOverlay({
  screenType,
  screenToken,
  error,
  isDisabled,
  buttonText,
  onSubmit,
  onType,
  children,
}: ScreenLockOverlayProps) {
  const [code, setCode] = useState('');
  const texts = describeScreenLock(screenType, resolveScreenTitle(screenType, screenToken));

  function submit(event: SubmitEvent): void {
    // Without this, the browser would submit the form itself and load the page again.
    event.preventDefault();
    // The form has `noValidate`, so an empty or non-numeric code also gets here and the parent has
    // to judge it. The field keeps its text after submitting.
    onSubmit(code.trim());
  }

  return (
    <div className="screen-lock">
      <form className="panel" onSubmit={submit} noValidate>
        <LockRounded />
        <h1 className="figures">{texts.title}</h1>
        <p>{texts.subtitle}</p>
        <label className="caption" htmlFor="access-code">
          Access code
        </label>
        <input
          id="access-code"
          className="big-input"
          type="password"
          placeholder="• • • •"
          maxLength={4}
          inputMode="numeric"
          pattern="[0-9]*"
          autoComplete="off"
          autoFocus
          aria-invalid={error !== ''}
          value={code}
          onChange={(event) => {
            setCode(event.target.value);
            onType();
          }}
        />
        <p className="form-error" role="alert">
          {error}
        </p>
        <button className="big-button is-main" disabled={isDisabled}>
          {buttonText ?? texts.button}
        </button>
        {children}
      </form>
    </div>
  );
}
