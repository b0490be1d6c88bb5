/*
 * Lets a button offer a list of choices in a pop-up menu. The hooks return the click handler and
 * the menu element separately, and the caller must render the menu as well as attach the handler.
 * The race variant turns races into items and builds on the general one.
 */
import Divider from '@mui/material/Divider';
import ListItemIcon from '@mui/material/ListItemIcon';
import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import { useState, type MouseEvent, type ReactNode } from 'react';
import type { Race } from '../../domain/generated/records';
import { raceIcon } from '../../ui/menus/raceIcon';

export interface PickerItem {
  key: string;
  content: ReactNode;
  /** An item without this callback is disabled. */
  onChoose?: () => void;
}

export function usePicker(title: string, items: readonly PickerItem[]) {
  // The clicked element both positions the menu and marks it as open; null means closed.
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const close = () => setAnchor(null);

  function choose({ onChoose }: PickerItem): void {
    // The menu still accepts clicks while it fades out.
    if (!anchor) return;
    // Closing comes first, so the menu is already on its way out when the callback opens something
    // else.
    close();
    onChoose?.();
  }

  const menu = (
    <Menu open={anchor !== null} anchorEl={anchor} onClose={close}>
      <MenuItem disabled>{title}</MenuItem>
      <Divider />
      {items.map((item) => (
        <MenuItem key={item.key} disabled={!item.onChoose} onClick={() => choose(item)}>
          {item.content}
        </MenuItem>
      ))}
    </Menu>
  );
  // `currentTarget` is the element that carries the handler, so the menu lines up with the whole
  // button even when the click lands on an icon inside it.
  return { open: (click: MouseEvent<HTMLElement>) => setAnchor(click.currentTarget), menu };
}

export interface RaceChoice {
  title: string;
  races: readonly Race[];
  onChoose: (race: Race) => void;
}

/** If there is only one race, `pick` chooses it immediately. Otherwise, `pick` opens a menu. */
export function useRacePicker({ title, races, onChoose }: RaceChoice) {
  const items = races.map((race): PickerItem => {
    const Icon = raceIcon(race.timing_format);
    const content = (
      <>
        <ListItemIcon>
          <Icon fontSize="small" />
        </ListItemIcon>
        {race.name}
      </>
    );
    return { key: race.race_token ?? '', content, onChoose: () => onChoose(race) };
  });
  const { open, menu } = usePicker(title, items);
  // With an empty list the menu still opens, showing only its title. The length check guarantees
  // that `races[0]` exists.
  const pick = (click: MouseEvent<HTMLElement>) => (races.length === 1 ? onChoose(races[0]!) : open(click));
  return { pick, menu };
}
