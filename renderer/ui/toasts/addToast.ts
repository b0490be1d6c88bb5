import { enqueueSnackbar, type OptionsObject, type SnackbarKey, type SnackbarMessage } from 'notistack';

let count = 0;

/** The library may give the same key to simultaneous toasts. Closing one of them would then close both. */
export function addToast(body: SnackbarMessage, options: OptionsObject): SnackbarKey {
  count += 1;
  return enqueueSnackbar(body, { ...options, key: count });
}
