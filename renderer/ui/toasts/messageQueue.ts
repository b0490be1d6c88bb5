import type { SnackbarMessage, VariantType } from 'notistack';
import { addToast } from './addToast';

const MOST_AT_ONCE = 3;

interface Message {
  body: SnackbarMessage;
  variant: VariantType;
}

/** The keys of those on the page. */
const shown = new Set<unknown>();
/** The others by their keys, the oldest first. */
const waiting = new Map<unknown, Message>();

/**
 * Shows a message for its full time, as soon as there is a place. One that is there or waits already is not shown twice.
 */
export function showMessage(body: SnackbarMessage, variant: VariantType, key: unknown = body): void {
  if (shown.has(key) || waiting.has(key)) return;
  waiting.set(key, { body, variant });
  showNext();
}

/** What nobody refuses is taken for done: so a failure goes before the others. */
function showNext(): void {
  const messages = [...waiting];
  const next = messages.find(([, { variant }]) => variant === 'error') ?? messages[0];
  if (!next || shown.size === MOST_AT_ONCE) return;

  const [key, { body, variant }] = next;
  waiting.delete(key);
  shown.add(key);
  const onExited = () => {
    shown.delete(key);
    showNext();
  };
  addToast(body, { variant, onExited });
}

/** The page that showed them is gone. */
export function forgetMessages(): void {
  shown.clear();
  waiting.clear();
}
