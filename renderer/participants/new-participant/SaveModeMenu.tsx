/*
 * A small arrow button opens a menu in which the user picks what happens to the form after saving.
 * The chosen mode lives with the caller and comes back through a callback; the only state kept
 * here is the element to which the menu is anchored.
 */
import ArrowDropDownIcon from '@mui/icons-material/ArrowDropDown';
import { IconButton, Menu, MenuItem } from '@mui/material';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { SaveMode } from './useNewParticipant';

/**
 * Being a full Record, this fails to compile until a new SaveMode gets its label. The key order is
 * the menu order, and the values double as translation keys.
 */
export const saveModeLabels: Record<SaveMode, string> = {
  close: 'Save and close',
  reset: 'Save and reset',
};

interface SaveModeMenuProps {
  mode: SaveMode;
  /**
   * Blocks only the arrow button; a menu that is already open stays open.
   */
  disabled: boolean;
  onChange: (mode: SaveMode) => void;
}

export function SaveModeMenu({ mode, disabled, onChange }: SaveModeMenuProps) {
  const { t } = useTranslation();
  // Doubles as the open flag: null means closed.
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  return (
    <>
      <IconButton
        size="small"
        disabled={disabled}
        aria-label={t('Choose what happens after saving')}
        aria-haspopup="menu"
        onClick={(event) => setAnchor(event.currentTarget)}
      >
        <ArrowDropDownIcon />
      </IconButton>
      <Menu anchorEl={anchor} open={anchor !== null} onClose={() => setAnchor(null)}>
        {(Object.keys(saveModeLabels) as SaveMode[]).map((option) => (
          <MenuItem
            key={option}
            selected={option === mode}
            onClick={() => {
              // Also called when the current mode is picked again.
              onChange(option);
              setAnchor(null);
            }}
          >
            {t(saveModeLabels[option])}
          </MenuItem>
        ))}
      </Menu>
    </>
  );
}
