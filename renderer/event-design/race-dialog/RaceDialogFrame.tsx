/*
 * Common shell of the race dialogs: title, introduction, aliases, save and delete, around the
 * fields that a race format passes as children. State and actions arrive in one dialog object, so
 * this code displays the draft and forwards events. Deletion can take two steps: the delete button
 * calls removeRace, and while affectedPassings is above zero a confirmation is open that calls
 * confirmRemoval or cancelRemoval. NameAndSport reads the same object but is placed by the caller,
 * so that each format can choose its own layout.
 */
import type { SvgIconComponent } from '@mui/icons-material';
import InfoOutlined from '@mui/icons-material/InfoOutlined';
import InputAdornment from '@mui/material/InputAdornment';
import TextField from '@mui/material/TextField';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { getRaceTypeOptions } from '../../domain/rules/sportOptions';
import { ChoiceField } from '../../ui/dialogs/ChoiceField';
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog';
import { FormDialog } from '../../ui/dialogs/FormDialog';
import { HintIcon } from '../../ui/dialogs/HintIcon';
import { LearnMore } from '../../ui/dialogs/LearnMore';
import type { Problems, RaceBasics } from './raceModel';

/**
 * The part of a dialog hook's result that the frame needs. It is typed on RaceBasics, so hooks
 * whose drafts have more fields fit as well.
 */
interface RaceDialogState {
  draft: RaceBasics;
  /**
   * An empty message counts as no problem. Other messages are translation keys, because they go
   * through t before they are shown.
   */
  problems: Problems<RaceBasics>;
  isNew: boolean;
  isNameLocked: boolean;
  saving: boolean;
  deleting: boolean;
  /**
   * Takes only the fields that change, for example { aliases: 'ten' }.
   */
  change: (changes: Partial<RaceBasics>) => void;
  save: () => Promise<void>;
  removeRace: () => Promise<void>;
  /**
   * Passings in the race that the operator wants to delete. If there are any, the operator has to confirm the deletion.
   */
  affectedPassings: number;
  confirmRemoval: () => Promise<void>;
  cancelRemoval: () => void;
  reset: () => void;
}

interface RaceDialogFrameProps {
  open: boolean;
  dialog: RaceDialogState;
  icon: SvgIconComponent;
  width: number;
  newTitle: string;
  introduction: string;
  helpPage: string;
  submitLabel?: string;
  children: ReactNode;
}

export function RaceDialogFrame({
  dialog,
  newTitle,
  introduction,
  helpPage,
  children,
  ...frame
}: RaceDialogFrameProps) {
  const { t } = useTranslation();
  const { draft, isNew } = dialog;
  // Follows the typing: the title is newTitle while the name is empty, and the translated "Add "
  // followed by the name as soon as there is one.
  const titleOfNew = draft.name ? `${t('Add ')} ${draft.name}` : newTitle;
  // The props open, icon, width and submitLabel reach FormDialog through the rest object, and so
  // would a new prop that is not destructured above. A new race passes no onDelete, as it has not
  // been stored yet.
  return (
    <>
      <FormDialog
        {...frame}
        title={isNew ? titleOfNew : draft.name}
        onClose={dialog.reset}
        onSubmit={dialog.save}
        saving={dialog.saving}
        onDelete={isNew ? undefined : () => void dialog.removeRace()}
        deleting={dialog.deleting}
        footer={
          <Tooltip describeChild title={t('Comma-separated aliases used to match races during imports')}>
            <TextField
              size="small"
              label={t('Race aliases')}
              sx={{ width: 280 }}
              value={draft.aliases}
              onChange={(event) => dialog.change({ aliases: event.target.value })}
            />
          </Tooltip>
        }
      >
        <Typography sx={{ color: 'text.secondary', mb: 2.5 }}>
          {introduction} <LearnMore page={helpPage} />
        </Typography>
        {children}
      </FormDialog>
      <ConfirmationDialog
        open={dialog.affectedPassings > 0}
        title={t('Delete the race "{{name}}"?', { name: draft.name })}
        description={t(
          'Its start time, course and segments are deleted, and its participants no longer have a race. Passings that no longer count: {{count}}',
          { count: dialog.affectedPassings },
        )}
        acceptLabel="Delete race"
        isLoading={dialog.deleting}
        handleAccept={() => void dialog.confirmRemoval()}
        handleClose={dialog.cancelRemoval}
      />
    </>
  );
}

interface NameAndSportProps {
  dialog: RaceDialogState;
  sportLabel: string;
  /** If omitted, a name that is too long is reported only when the operator saves. */
  maxNameLength?: number;
}

export function NameAndSport({ dialog, sportLabel, maxNameLength }: NameAndSportProps) {
  const { t } = useTranslation();
  const { draft, problems, change, isNameLocked } = dialog;
  // Explains why the name field is disabled; it is displayed only if the name is locked.
  const lock = (
    <InputAdornment position="end">
      <HintIcon
        icon={InfoOutlined}
        text={t('Race name cannot be modified because the event is already published')}
      />
    </InputAdornment>
  );
  // A fragment, so that both fields become direct items of the caller's stack or grid. Focus is
  // not requested for a locked name, because a disabled input cannot take it.
  return (
    <>
      <TextField
        fullWidth
        label={`${t('Race name')} *`}
        autoFocus={!isNameLocked}
        disabled={isNameLocked}
        value={draft.name}
        error={Boolean(problems.name)}
        helperText={problems.name && t(problems.name)}
        onChange={(event) => change({ name: event.target.value })}
        slotProps={{ input: { endAdornment: isNameLocked && lock }, htmlInput: { maxLength: maxNameLength } }}
      />
      <ChoiceField
        label={`${sportLabel} *`}
        options={getRaceTypeOptions(t)}
        value={draft.type}
        error={Boolean(problems.type)}
        helperText={problems.type && t(problems.type)}
        onChange={(type) => change({ type })}
      />
    </>
  );
}
