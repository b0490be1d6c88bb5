import type { ReactNode } from 'react';

/** Functions that render the tooltip panel of a cell, by the cell's element. */
export const cellTooltips = new WeakMap<Element, () => ReactNode>();
