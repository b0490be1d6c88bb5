import type { ReactNode } from 'react';

export interface ContextMenuAction {
  type?: undefined;
  key?: string;
  label: string;
  icon?: ReactNode;
  onClick: () => void;
  disabled?: boolean;
  closeOnClick?: boolean;
}

export interface ContextMenuDivider {
  type: 'divider';
  key?: string;
}

export interface ContextSubmenu {
  type: 'submenu';
  key?: string;
  label: string;
  icon?: ReactNode;
  disabled?: boolean;
  /** A second line of text, for example the reason why the item is disabled. */
  hint?: string;
  options: readonly ContextMenuOption[];
}

export type ContextMenuOption = ContextMenuAction | ContextMenuDivider | ContextSubmenu;

export function optionKey(option: ContextMenuOption, index: number): string {
  if (option.key) return option.key;
  return option.type === 'divider' ? `divider-${index}` : `${option.label}-${index}`;
}
