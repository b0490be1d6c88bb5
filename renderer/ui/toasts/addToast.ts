import { enqueueSnackbar, type OptionsObject, type SnackbarKey, type SnackbarMessage } from 'notistack';

let count = 0;

/** Toasts of one moment may get the same key from the toolkit, and then who closes one closes both. */
export function addToast(body: SnackbarMessage, options: OptionsObject): SnackbarKey {
  count += 1;
  return enqueueSnackbar(body, { ...options, key: count });
}
