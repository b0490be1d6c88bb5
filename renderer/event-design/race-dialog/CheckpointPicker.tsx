/*
 * Lets the operator choose a checkpoint and a role and add the pair to a race, by button or with
 * Enter. The component keeps no state of its own: the choice comes in as `picked`, changes go out
 * through `pick`, and `add` tells the parent to use the current choice.
 */
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import ToggleButton from '@mui/material/ToggleButton';
import ToggleButtonGroup from '@mui/material/ToggleButtonGroup';
import Tooltip from '@mui/material/Tooltip';
import type { KeyboardEvent } from 'react';
import { useTranslation } from 'react-i18next';
import type { Checkpoint } from '../../domain/generated/records';
import { CHECKPOINT_TYPE_ICONS } from '../../grids/columns/checkpointTypeIcons';
import { ChoiceField } from '../../ui/dialogs/ChoiceField';

interface Picked<Role> {
  /**
   * Null while no checkpoint is chosen.
   */
  token: string | null;
  role: Role;
}

interface CheckpointPickerProps<Role> {
  label: string;
  roles: readonly { role: Role; label: string }[];
  checkpoints: readonly Checkpoint[];
  picked: Picked<Role>;
  /**
   * Receives only the part that changed, so the parent has to merge it with the rest.
   */
  pick: (changes: Partial<Picked<Role>>) => void;
  add: () => void;
}

/** To pass a checkpoint several times, the operator adds it several times. */
export function CheckpointPicker<Role extends string>(props: CheckpointPickerProps<Role>) {
  const { roles, checkpoints, picked, pick, add } = props;
  const { t } = useTranslation();

  /** Pressing Enter would otherwise save the race. */
  function addByEnter(event: KeyboardEvent): void {
    const field = event.target;
    // The handler sits on the whole row, so Enter on a button also arrives here and must keep its
    // normal effect. An event that is already prevented was used by the field itself.
    if (event.key !== 'Enter' || event.isDefaultPrevented() || !(field instanceof HTMLInputElement)) return;
    // Comes before the name check, so Enter on a mistyped name does not save the race either.
    event.preventDefault();
    const chosen = checkpoints.find(({ checkpoint_token }) => checkpoint_token === picked.token);
    // If the typed name matches no checkpoint, the previously chosen checkpoint must not be added.
    if (field.value !== (chosen?.name ?? '')) return;
    // With no choice and an empty field, both names are '' and this line is reached, so the parent
    // has to handle a null token.
    add();
    // Selects the text, so typing replaces it, while another Enter adds the same checkpoint again.
    field.select();
  }

  // Clicking the active role makes the toggle group report null. That is ignored, so one role
  // stays selected.
  return (
    <Stack direction="row" spacing={1.5} sx={{ alignItems: 'center' }} onKeyDown={addByEnter}>
      <ChoiceField
        size="small"
        label={props.label}
        placeholder={t('Pick a checkpoint and role...')}
        options={checkpoints.map(({ checkpoint_token, name }) => ({
          value: checkpoint_token,
          label: name ?? '',
        }))}
        value={picked.token}
        onChange={(token) => pick({ token })}
      />
      <ToggleButtonGroup
        exclusive
        size="small"
        value={picked.role}
        onChange={(_event, role: Role | null) => role && pick({ role })}
      >
        {roles.map(({ role, label }) => {
          // Each role passed in needs an entry in the icon map, otherwise rendering fails.
          const Icon = CHECKPOINT_TYPE_ICONS[role]!;
          return (
            <ToggleButton key={role} value={role} aria-label={t(label)}>
              <Tooltip title={t(label)}>
                <Icon />
              </Tooltip>
            </ToggleButton>
          );
        })}
      </ToggleButtonGroup>
      <Button variant="outlined" sx={{ flexShrink: 0 }} onClick={add}>
        {t('Add to race')}
      </Button>
    </Stack>
  );
}
