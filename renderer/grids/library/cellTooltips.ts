import type { ReactNode } from 'react';

/** Render functions for the tooltip panels, by the element of the cell. */
export const cellTooltips = new WeakMap<Element, () => ReactNode>();
