import type { ReactNode } from 'react';

/** What a cell tells when pointed at, by the cell's element. It is drawn only then. */
export const cellTooltips = new WeakMap<Element, () => ReactNode>();
