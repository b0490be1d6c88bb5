import { closeSnackbar, type SnackbarKey, type SnackbarMessage, type VariantType } from 'notistack';
import { addToast } from './addToast';

const MAX_VISIBLE = 3;

interface Message {
  body: SnackbarMessage;
  variant: VariantType;
}

/** Visible messages by key, the oldest first. */
const shown = new Map<unknown, { variant: VariantType; toast: SnackbarKey }>();
/** Toasts that are fading out still take up room. */
const leaving = new Set<SnackbarKey>();
/** Queued messages by key, the oldest first. */
const waiting = new Map<unknown, Message>();

const isFailure = ({ variant }: { variant: VariantType }) => variant === 'error';

/** Shows a message as soon as there is room, unless the same message is already visible or waiting. */
export function showMessage(body: SnackbarMessage, variant: VariantType, key: unknown = body): void {
  if (shown.has(key) || waiting.has(key)) return;
  waiting.set(key, { body, variant });
  makeRoomForFailures();
  showNext();
}

/** Removes a visible or waiting message that no longer applies. */
export function withdrawMessage(key: unknown): void {
  waiting.delete(key);
  const message = shown.get(key);
  if (!message) return;
  shown.delete(key);
  leaving.add(message.toast);
  closeSnackbar(message.toast);
}

/**
 * If an error is waiting, closes the oldest message that is not an error. Operators who see no error would assume that
 * their action has succeeded.
 */
function makeRoomForFailures(): void {
  const failures = [...waiting.values()].filter(isFailure);
  const freePlaces = MAX_VISIBLE - shown.size;
  if (failures.length <= freePlaces) return;
  const oldest = [...shown].find(([, message]) => !isFailure(message));
  if (oldest) withdrawMessage(oldest[0]);
}

function showNext(): void {
  const messages = [...waiting];
  const next = messages.find(([, message]) => isFailure(message)) ?? messages[0];
  if (!next || shown.size + leaving.size === MAX_VISIBLE) return;

  const [key, { body, variant }] = next;
  waiting.delete(key);
  const onExited = () => {
    if (!leaving.delete(toast)) shown.delete(key);
    showNext();
  };
  const toast = addToast(body, { variant, onExited });
  shown.set(key, { variant, toast });
}

export function clearMessages(): void {
  shown.clear();
  leaving.clear();
  waiting.clear();
}
