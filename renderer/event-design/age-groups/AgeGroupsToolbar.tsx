/*
 * Offers the actions above the age groups grid: adding a blank row, loading a predefined or saved
 * list, clearing the rows and saving them as a list. Rows are changed through the editing object
 * and loadAgeGroupsList, both supplied by the tab, so the toolbar holds only the state of its menu
 * and dialogs.
 */
import AddIcon from '@mui/icons-material/Add';
import ClearAll from '@mui/icons-material/ClearAll';
import ListAltOutlined from '@mui/icons-material/ListAltOutlined';
import SaveOutlined from '@mui/icons-material/SaveOutlined';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { GridToolbar } from '../../grids/frame/GridToolbar';
import { CascadingContextMenu } from '../../grids/panels/CascadingContextMenu';
import type { ContextMenuOption } from '../../grids/panels/contextMenuOptions';
import { showInfoToast } from '../../ui/toasts/toasts';
import { CompanyAgeGroupsDialog, SaveAgeGroupsListDialog } from './ageGroupListDialogs';
import { BLANK_AGE_GROUP } from './ageGroupsModel';
import type { AgeGroupLists } from './useAgeGroupLists';
import type { AgeGroups } from './useAgeGroups';

/**
 * Spread into each toolbar button for a uniform look.
 */
const button = { variant: 'text', size: 'small' } as const;

export function AgeGroupsToolbar({ ageGroups, lists }: { ageGroups: AgeGroups; lists: AgeGroupLists }) {
  const { t } = useTranslation();
  const { editing, loadAgeGroupsList } = ageGroups;
  // The position of the clicked button doubles as the open state: null means closed, and otherwise
  // the menu hangs from the button's lower left corner.
  const [menuAt, setMenuAt] = useState<DOMRect | null>(null);
  // A single value, so the two dialogs cannot be open together. Each is mounted only while chosen
  // and therefore starts with fresh state.
  const [dialog, setDialog] = useState<'save' | 'company' | null>(null);
  const closeDialog = () => setDialog(null);
  // Rows without a key stop the saving before the dialog opens.
  const saveList = () =>
    editing.hasRowWithoutKey ? showInfoToast('Age groups without code cannot be saved') : setDialog('save');

  // Builds one submenu per country with one option per list. An option shows the list's label, or
  // its code if the label is empty.
  const countries = lists.countries.map(
    ({ country_english_short_name, age_groups_groups }): ContextMenuOption => ({
      type: 'submenu',
      label: t(country_english_short_name ?? ''),
      options: (age_groups_groups ?? []).map((list) => ({
        label: list?.group_label || list?.group_code || '',
        disabled: !list?.age_groups,
        // A list without age groups is disabled above, so the empty array mainly satisfies the
        // type.
        onClick: () => void loadAgeGroupsList(list?.age_groups ?? []),
      })),
    }),
  );

  // Clear List wraps remove in an arrow function, so that the click event is not passed to it as
  // an argument. Clearing and saving are hidden while there are no rows.
  return (
    <GridToolbar>
      <Button {...button} startIcon={<AddIcon />} onClick={() => editing.addBlank(BLANK_AGE_GROUP)}>
        {t('Add blank')}
      </Button>
      <Button
        {...button}
        startIcon={<ListAltOutlined />}
        aria-haspopup="menu"
        onClick={({ currentTarget }) => setMenuAt(currentTarget.getBoundingClientRect())}
      >
        {t('Predefined')}
      </Button>
      {editing.rows.length > 0 && (
        <>
          <Button {...button} startIcon={<ClearAll />} onClick={() => editing.remove()}>
            {t('Clear List')}
          </Button>
          <Button {...button} startIcon={<SaveOutlined />} onClick={saveList}>
            {t('Save List')}
          </Button>
        </>
      )}
      <CascadingContextMenu
        open={menuAt !== null}
        anchorPosition={menuAt && { top: menuAt.bottom, left: menuAt.left }}
        onClose={() => setMenuAt(null)}
        options={[
          {
            type: 'submenu',
            label: t('Predefined age groups'),
            disabled: countries.length === 0,
            hint: countries.length === 0 ? t('The cloud has no lists') : undefined,
            options: countries,
          },
          { label: t('My saved age groups'), onClick: () => setDialog('company') },
        ]}
      />
      {dialog === 'save' && (
        <SaveAgeGroupsListDialog lists={lists} ageGroups={editing.rows} onClose={closeDialog} />
      )}
      {dialog === 'company' && (
        <CompanyAgeGroupsDialog lists={lists} onLoad={loadAgeGroupsList} onClose={closeDialog} />
      )}
    </GridToolbar>
  );
}
