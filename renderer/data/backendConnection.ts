import { makeVar } from '@apollo/client';

/** False while the local timing backend is known to be away. The web build knows of none. */
export const isBackendThereVar = makeVar(true);

/** Calls back each time the backend has returned: the page was told nothing meanwhile. */
export function onBackendReturn(callback: () => void): void {
  isBackendThereVar.onNextChange((isThere) => {
    if (isThere) callback();
    onBackendReturn(callback);
  });
}
