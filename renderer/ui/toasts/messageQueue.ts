import { closeSnackbar, type SnackbarKey, type SnackbarMessage, type VariantType } from 'notistack';
import { addToast } from './addToast';

const MOST_AT_ONCE = 3;

interface Message {
  body: SnackbarMessage;
  variant: VariantType;
}

/** Those on the page by their keys, the oldest first. */
const shown = new Map<unknown, { variant: VariantType; toast: SnackbarKey }>();
/** Those that were closed early: each keeps its place until it has left the page. */
const leaving = new Set<SnackbarKey>();
/** The others by their keys, the oldest first. */
const waiting = new Map<unknown, Message>();

const isFailure = ({ variant }: { variant: VariantType }) => variant === 'error';

/**
 * Shows a message as soon as there is a place, and for its full time unless a failure needs the place. One that is there
 * or waits already is not shown twice.
 */
export function showMessage(body: SnackbarMessage, variant: VariantType, key: unknown = body): void {
  if (shown.has(key) || waiting.has(key)) return;
  waiting.set(key, { body, variant });
  makeRoomForFailures();
  showNext();
}

/** Takes back what no longer holds, whether it is shown or waits. */
export function withdrawMessage(key: unknown): void {
  waiting.delete(key);
  const message = shown.get(key);
  if (!message) return;
  shown.delete(key);
  leaving.add(message.toast);
  closeSnackbar(message.toast);
}

/** What nobody refuses is taken for done: so a failure takes the place of the oldest message that is none. */
function makeRoomForFailures(): void {
  const failures = [...waiting.values()].filter(isFailure);
  const freeOrSoonFree = MOST_AT_ONCE - shown.size;
  if (failures.length <= freeOrSoonFree) return;
  const oldest = [...shown].find(([, message]) => !isFailure(message));
  if (oldest) withdrawMessage(oldest[0]);
}

function showNext(): void {
  const messages = [...waiting];
  const next = messages.find(([, message]) => isFailure(message)) ?? messages[0];
  if (!next || shown.size + leaving.size === MOST_AT_ONCE) return;

  const [key, { body, variant }] = next;
  waiting.delete(key);
  const onExited = () => {
    if (!leaving.delete(toast)) shown.delete(key);
    showNext();
  };
  const toast = addToast(body, { variant, onExited });
  shown.set(key, { variant, toast });
}

/** The page that showed them is gone. */
export function forgetMessages(): void {
  shown.clear();
  leaving.clear();
  waiting.clear();
}
