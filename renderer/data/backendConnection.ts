import { makeVar } from '@apollo/client';

/** False while the local timing backend is known to be away. The web build knows of none. */
export const isBackendThereVar = makeVar(true);
