/*
 * Offers the toasts that the rest of the interface shows. Short messages are translated and passed
 * to the message queue, which limits and deduplicates them, while lasting notices go directly to
 * the library. Error texts take a longer path: the message is extracted from the error, translated
 * with its name and duration set aside, and replaced by a fallback if it is empty.
 */
import CloseIcon from '@mui/icons-material/Close';
import IconButton from '@mui/material/IconButton';
import Link from '@mui/material/Link';
import Typography from '@mui/material/Typography';
import i18next from 'i18next';
import { closeSnackbar, type OptionsObject, type SnackbarKey, type SnackbarMessage } from 'notistack';
import { useTranslation } from 'react-i18next';
import { errorMessage } from '../../domain/formats/errorMessage';
import { addToast } from './addToast';
import { showMessage } from './messageQueue';

const DURATION = /\d+:\d\d:\d\d/;

export function showInfoToast(key: string, values?: Record<string, unknown>): void {
  showMessage(i18next.t(key, values), 'info');
}

/**
 * Appends the extra text after the translation, joining a list with spaces: "Save" with ["10K",
 * "21K"] gives "Save 10K 21K". Null and undefined add nothing, but 0 is appended.
 */
export function showSuccessToast(key: string, extra?: unknown, values?: Record<string, unknown>): void {
  const message = i18next.t(key, values);
  const addition = Array.isArray(extra) ? extra.join(' ') : extra;
  showMessage(addition == null ? message : `${message} ${addition}`, 'success');
}

/** The fallback text is used if the error has no message. */
export function showErrorToast(error: unknown, fallbackKey = 'An error occurred'): void {
  showMessage(errorText(error, fallbackKey), 'error');
}

export function errorText(error: unknown, fallbackKey = 'An error occurred'): string {
  const message = errorMessage(error);
  return (message && translateMessage(message)) || i18next.t(fallbackKey);
}

/** In the translation key, quoted names are replaced by "{{name}}", and durations such as 00:03:00 by {{time}}. */
function translateMessage(message: string): string {
  // The match is greedy, so a name may contain quotes: `"Élite "A""` gives `Élite "A"`. Without
  // quotes, the name is undefined and the message stays unchanged.
  const [, name] = /"(.*)"/s.exec(message) ?? [];
  const withoutName = message.replace(/".*"/s, '"{{name}}"');
  // Searches after the name has been removed, so that the digits in a name such as "Mat 10:00:00"
  // are not taken for the duration.
  const [time] = DURATION.exec(withoutName) ?? [];
  const keys = [message, withoutName.replace(DURATION, '{{time}}')];
  // i18next tries the keys in order, so a translation of the exact message wins over the pattern.
  // A message with neither is shown untranslated.
  return i18next.t(keys, { name, time, defaultValue: message });
}

/** The notice stays until the operator closes it, and does not count towards the maximum number of visible messages. */
export function showLastingNotice(
  body: SnackbarMessage,
  options: Pick<OptionsObject, 'variant' | 'action'>,
): SnackbarKey {
  // The caller's options are spread after this close button and can replace it, but they cannot
  // override `persist` or the class name.
  const action = (toast: SnackbarKey) => <CloseToast toast={toast} />;
  return addToast(body, { action, ...options, persist: true, className: 'tvk-lasting-notice' });
}

export function CloseToast({ toast }: { toast: SnackbarKey }) {
  const { t } = useTranslation();
  return (
    <IconButton color="inherit" size="small" aria-label={t('Close')} onClick={() => closeSnackbar(toast)}>
      <CloseIcon fontSize="small" />
    </IconButton>
  );
}

interface ToastWithLinkProps {
  primary: string;
  secondary?: string;
  linkLabel?: string;
  linkHref?: string;
}

/**
 * The link appears only if it has both a label and an address.
 */
export function ToastWithLink({ primary, secondary, linkLabel, linkHref }: ToastWithLinkProps) {
  return (
    <div>
      <Typography variant="body2" sx={{ fontWeight: 700 }}>
        {primary}
      </Typography>
      <Typography variant="caption" sx={{ opacity: 0.9 }}>
        {secondary}
        {linkLabel && linkHref && (
          <>
            {' '}
            <Link href={linkHref} target="_blank" rel="noopener noreferrer" color="inherit">
              {linkLabel}
            </Link>
          </>
        )}
      </Typography>
    </div>
  );
}
