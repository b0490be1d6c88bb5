import ChevronRightIcon from '@mui/icons-material/ChevronRightRounded';
import type { MenuProps } from '@mui/material';
import { Divider, ListItemIcon, ListItemText, Menu, MenuItem, type PaperProps } from '@mui/material';
import { useCallback, useState, type KeyboardEvent } from 'react';
import {
  optionKey,
  type ContextMenuAction,
  type ContextMenuDivider,
  type ContextMenuOption,
  type ContextSubmenu,
} from './contextMenuOptions';

interface CascadingContextMenuProps {
  /** In pixels, relative to the window. */
  anchorPosition: { top: number; left: number } | null | undefined;
  open: boolean;
  onClose: () => void;
  options: readonly ContextMenuOption[];
}

interface OpenSubmenu {
  key: string;
  anchor: HTMLElement;
}

const paper = (minWidth: number): PaperProps => ({
  sx: { minWidth, bgcolor: 'custom.menuBackground', border: '1px solid', borderColor: 'divider' },
});

/** In pixels. */
const WINDOW_MARGIN = 16;

export function CascadingContextMenu({ anchorPosition, open, onClose, options }: CascadingContextMenuProps) {
  if (!open) return null;
  const choose = (action: ContextMenuAction) => {
    action.onClick();
    if (action.closeOnClick ?? true) onClose();
  };
  return (
    <MenuLevel
      options={options}
      onChoose={choose}
      onClose={onClose}
      onEscape={onClose}
      anchorReference="anchorPosition"
      anchorPosition={anchorPosition ?? { top: 0, left: 0 }}
      slotProps={{ paper: paper(220), list: { dense: true } }}
    />
  );
}

interface MenuLevelProps extends Omit<MenuProps, 'open'> {
  options: readonly ContextMenuOption[];
  onChoose: (action: ContextMenuAction) => void;
  /** Escape closes all menus. If it closed only the submenu, the submenu would immediately reopen under the pointer. */
  onEscape: () => void;
}

function MenuLevel({ options, onChoose, onEscape, ...menu }: MenuLevelProps) {
  const [submenu, setSubmenu] = useState<OpenSubmenu | null>(null);
  const closeSubmenu = () => setSubmenu(null);
  const opened = options.find(
    (option, index): option is ContextSubmenu =>
      option.type === 'submenu' && optionKey(option, index) === submenu?.key,
  );

  return (
    <>
      <Menu
        open
        {...menu}
        onClose={(event, reason) => {
          if (reason === 'escapeKeyDown') onEscape();
          else menu.onClose?.(event, reason);
        }}
      >
        {options.map((option, index) => {
          const key = optionKey(option, index);
          if (option.type !== 'submenu') {
            return <PlainEntry key={key} option={option} onPoint={closeSubmenu} onChoose={onChoose} />;
          }
          const openSubmenu = (anchor: HTMLElement) => {
            if (!option.disabled) setSubmenu({ key, anchor });
          };
          return (
            <MenuItem
              key={key}
              disabled={option.disabled}
              selected={key === submenu?.key}
              aria-haspopup="menu"
              onMouseEnter={(event) => openSubmenu(event.currentTarget)}
              onClick={(event) => openSubmenu(event.currentTarget)}
              onKeyDown={(event) => event.key === 'ArrowRight' && openSubmenu(event.currentTarget)}
              // The hint stays legible, because it explains why the item is disabled.
              sx={option.hint ? { '&.Mui-disabled': { opacity: 1, color: 'action.disabled' } } : undefined}
            >
              {option.icon && <ListItemIcon>{option.icon}</ListItemIcon>}
              <ListItemText primary={option.label} secondary={option.hint} />
              <ChevronRightIcon fontSize="small" />
            </MenuItem>
          );
        })}
      </Menu>
      {opened && submenu && (
        <Submenu
          key={submenu.key}
          anchor={submenu.anchor}
          options={opened.options}
          onChoose={onChoose}
          onEscape={onEscape}
          onClose={closeSubmenu}
        />
      )}
    </>
  );
}

interface SubmenuProps extends Pick<MenuLevelProps, 'options' | 'onChoose' | 'onEscape'> {
  anchor: HTMLElement;
  onClose: () => void;
}

/** A submenu must not cover its menu item, because a double click would then also click an item of the submenu. */
function Submenu({ anchor, options, onClose, ...level }: SubmenuProps) {
  const [isOnLeft, setIsOnLeft] = useState(false);
  const choosePlace = useCallback(
    (menu: HTMLElement | null) => {
      if (!menu) return;
      const { left, right } = anchor.getBoundingClientRect();
      const roomOnRight = window.innerWidth - WINDOW_MARGIN - right;
      setIsOnLeft(menu.offsetWidth > roomOnRight && left > roomOnRight);
    },
    [anchor],
  );
  return (
    <MenuLevel
      {...level}
      options={options}
      onClose={onClose}
      anchorEl={anchor}
      anchorOrigin={{ vertical: 'top', horizontal: isOnLeft ? 'left' : 'right' }}
      transformOrigin={{ vertical: 'top', horizontal: isOnLeft ? 'right' : 'left' }}
      marginThreshold={WINDOW_MARGIN}
      // Lets clicks through to the parent menus while this submenu is open.
      sx={{ pointerEvents: 'none' }}
      slotProps={{
        paper: { ref: choosePlace, sx: { ...paper(240).sx, pointerEvents: 'auto' } as PaperProps['sx'] },
        list: {
          dense: true,
          // A menu with submenus stays open when the pointer leaves it, because the pointer may be moving to a submenu.
          onMouseLeave: options.some(({ type }) => type === 'submenu') ? undefined : onClose,
          onKeyDown: (event: KeyboardEvent) => event.key === 'ArrowLeft' && onClose(),
        },
      }}
    />
  );
}

interface PlainEntryProps {
  option: ContextMenuAction | ContextMenuDivider;
  onPoint?: () => void;
  onChoose: (action: ContextMenuAction) => void;
  autoFocus?: boolean;
  tabIndex?: number;
}

function PlainEntry({ option, onPoint, onChoose, autoFocus, tabIndex }: PlainEntryProps) {
  if (option.type === 'divider') return <Divider component="li" sx={{ my: 0.5 }} />;
  return (
    <MenuItem
      autoFocus={autoFocus}
      tabIndex={tabIndex}
      disabled={option.disabled}
      onMouseEnter={onPoint}
      onClick={() => onChoose(option)}
    >
      {option.icon && <ListItemIcon>{option.icon}</ListItemIcon>}
      <ListItemText>{option.label}</ListItemText>
    </MenuItem>
  );
}
