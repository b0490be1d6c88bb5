import { enqueueSnackbar, type OptionsObject, type SnackbarKey, type SnackbarMessage } from 'notistack';

let count = 0;

/** Sets a unique key. The library may give simultaneous toasts the same key, and closing one would then close both. */
export function addToast(body: SnackbarMessage, options: OptionsObject): SnackbarKey {
  count += 1;
  return enqueueSnackbar(body, { ...options, key: count });
}
