import TeamIcon from '@mui/icons-material/Groups';
import { Box, Tab, Tabs, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { FormDialog } from '../../ui/dialogs/FormDialog';
import { LearnMore } from '../../ui/dialogs/LearnMore';
import { GeneralTab } from './GeneralTab';
import { PointsTableDialog } from './PointsTableDialog';
import { RosterTab } from './RosterTab';
import { ScoringTab } from './ScoringTab';
import { withRules } from './teamCupEditorModel';
import { useTeamCupEditor, type EditorTab, type TeamCupEditorProps } from './useTeamCupEditor';

export function TeamCupEditorDialog(props: TeamCupEditorProps) {
  const { t } = useTranslation();
  const editor = useTeamCupEditor(props);
  const { form, tab } = editor;

  return (
    <>
      <FormDialog
        open={props.open}
        title={form.name || t('New Team Cup')}
        icon={TeamIcon}
        width={680}
        submitLabel="Save Team Cup"
        onSubmit={editor.submitTeamCupEditor}
        onClose={props.onClose}
        onDelete={editor.remove}
        saving={editor.saving}
        deleting={editor.deleting}
      >
        <Typography variant="body2" sx={{ color: 'text.secondary' }}>
          {t('teamCupDialogDescription')} <LearnMore page="create-team-cup" />
        </Typography>
        <Tabs value={tab} onChange={(_event, next: EditorTab) => editor.setTab(next)}>
          <Tab value="general" label={t('General')} />
          <Tab value="roster" label={t('Roster & Age')} />
          <Tab value="scoring" label={t('Scoring & Tie-breakers')} />
        </Tabs>
        {/* As high as the tallest tab, so that the dialog keeps its size when the operator switches tabs. */}
        <Box sx={{ minHeight: 'min(570px, 60vh)' }}>
          {tab === 'general' && <GeneralTab editor={editor} event_token={props.event_token} />}
          {tab === 'roster' && <RosterTab editor={editor} />}
          {tab === 'scoring' && <ScoringTab editor={editor} />}
        </Box>
      </FormDialog>
      {editor.isTableOpen && (
        <PointsTableDialog
          table={form.scoringRules?.customPointsTable}
          onClose={() => editor.setTableOpen(false)}
          onDone={(customPointsTable) => {
            editor.setForm(withRules(form, 'scoringRules', { customPointsTable }));
            editor.setTableOpen(false);
          }}
        />
      )}
    </>
  );
}
