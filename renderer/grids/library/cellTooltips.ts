import type { ReactNode } from 'react';

/** The functions that render tooltip panels. The key is the element of the cell. */
export const cellTooltips = new WeakMap<Element, () => ReactNode>();
