/*
 * Provides two dialogs for age group lists shared across a company: one names and saves the
 * current groups, the other loads or deletes saved lists. Both work through the lists object
 * passed in by the caller, which supplies the data, the requests and the progress flags. The save
 * dialog closes only after a successful save, and the other one closes once a load has finished.
 */
import DeleteOutlined from '@mui/icons-material/DeleteOutlined';
import DownloadOutlined from '@mui/icons-material/DownloadOutlined';
import IconButton from '@mui/material/IconButton';
import List from '@mui/material/List';
import ListItem from '@mui/material/ListItem';
import ListItemText from '@mui/material/ListItemText';
import TextField from '@mui/material/TextField';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { AgeGroup } from '../../domain/generated/records';
import { FormDialog } from '../../ui/dialogs/FormDialog';
import { PlainDialog } from '../../ui/dialogs/PlainDialog';
import { listNameProblem } from './ageGroupsModel';
import type { AgeGroupLists } from './useAgeGroupLists';

interface ListDialogProps {
  lists: AgeGroupLists;
  onClose: () => void;
}

export function SaveAgeGroupsListDialog({
  lists,
  ageGroups,
  onClose,
}: ListDialogProps & { ageGroups: readonly AgeGroup[] }) {
  const { t } = useTranslation();
  const [name, setName] = useState('');
  const [problem, setProblem] = useState('');

  // Checks the name on submit, not while typing. The name 'ab' gives a message and sends no
  // request. If the request fails, the dialog stays open and keeps the typed name, so the operator
  // can try again.
  async function save(): Promise<void> {
    const found = listNameProblem(name);
    // The local result is used below because the problem state still holds the value of the
    // current render until React renders again.
    setProblem(found);
    if (!found && (await lists.save(name, ageGroups))) onClose();
  }

  return (
    <FormDialog
      open
      title={t('Save age groups list')}
      width={460}
      saving={lists.isSaving}
      onSubmit={save}
      onClose={onClose}
    >
      <Typography sx={{ color: 'text.secondary', mb: 3 }}>
        {t('You can save the current age groups list to be used across allyour company events')}
      </Typography>
      <TextField
        autoFocus
        fullWidth
        label={`${t('List name')} *`}
        value={name}
        error={problem !== ''}
        helperText={problem && t(problem)}
        onChange={({ target }) => {
          setName(target.value);
          // Removes the old message as soon as the name changes. The new name is judged at the
          // next submit.
          setProblem('');
        }}
      />
    </FormDialog>
  );
}

interface CompanyAgeGroupsDialogProps extends ListDialogProps {
  /**
   * The promise carries no result, so the dialog closes whenever it fulfils. Messages about the
   * outcome have to come from the implementation.
   */
  onLoad: (ageGroups: readonly (AgeGroup | null)[]) => Promise<void>;
}

/**
 * Opacity hides the buttons but keeps their space and their place in the tab order. The
 * focus-within rule shows them to keyboard users, who never trigger the hover rule.
 */
const actionsOnHover = {
  '& button': { opacity: 0 },
  '&:hover button, &:focus-within button': { opacity: 1 },
};

/**
 * A list is identified by its group_label, which serves as the React key and as the argument for
 * removal. The isDeleting flag covers all lists together, so one running deletion puts the delete
 * button of each row in its loading state.
 */
export function CompanyAgeGroupsDialog({ lists, onLoad, onClose }: CompanyAgeGroupsDialogProps) {
  const { t } = useTranslation();
  const { companyLists, isDeleting } = lists;
  return (
    <PlainDialog title={t('Company age groups')} width={460} onClose={onClose}>
      <Typography sx={{ color: 'text.secondary' }}>
        {companyLists.length > 0
          ? t('These are the age groups defined for your company:')
          : t('No age groups list saved yet')}
      </Typography>
      <List sx={{ maxHeight: 300, overflowY: 'auto' }}>
        {companyLists.map(({ group_label, age_groups }) => (
          <ListItem key={group_label} divider sx={actionsOnHover}>
            <ListItemText primary={`${group_label} (${age_groups?.length ?? 0})`} />
            <Tooltip title={t('Load age group list')}>
              <IconButton onClick={() => void onLoad(age_groups ?? []).then(onClose)}>
                <DownloadOutlined />
              </IconButton>
            </Tooltip>
            <Tooltip title={t('Delete age group list')}>
              <IconButton loading={isDeleting} onClick={() => void lists.remove(group_label ?? '')}>
                <DeleteOutlined />
              </IconButton>
            </Tooltip>
          </ListItem>
        ))}
      </List>
    </PlainDialog>
  );
}
