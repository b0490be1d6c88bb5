import type { ReactNode } from 'react';

/** The key is the element of the cell. */
export const cellTooltips = new WeakMap<Element, () => ReactNode>();
