import { enqueueSnackbar, type SnackbarMessage, type VariantType } from 'notistack';

const MOST_AT_ONCE = 3;

/** How each message is shown, the oldest first: the first three are on the page, the others wait. */
const messages = new Map<unknown, () => void>();

/** Shows a message for its full time, after those before it. One that is there or waits already is not shown twice. */
export function showMessage(body: SnackbarMessage, variant: VariantType, key: unknown = body): void {
  if (messages.has(key)) return;

  const show = () => enqueueSnackbar(body, { variant, onExited: () => showNextAfter(key) });
  messages.set(key, show);
  if (messages.size <= MOST_AT_ONCE) show();
}

function showNextAfter(key: unknown): void {
  messages.delete(key);
  [...messages.values()][MOST_AT_ONCE - 1]?.();
}

/** The page that showed them is gone. */
export function forgetMessages(): void {
  messages.clear();
}
