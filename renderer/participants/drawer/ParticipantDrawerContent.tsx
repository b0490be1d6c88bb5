/*
 * Lays out the open participant as header, tabs, scrollable body and footer, with the record
 * dialogs next to them. One editor object from `useParticipantDrawerEditor` holds the form, the
 * loaded record, the active section and the open dialog, and it is passed down so that all parts
 * work on the same state. Saving, deleting and switching sections go through that editor, while
 * closing and opening in a tab go through the drawer's own requests.
 */
import DeleteIcon from '@mui/icons-material/DeleteOutlineRounded';
import RaceIcon from '@mui/icons-material/DirectionsRunRounded';
import PassingsIcon from '@mui/icons-material/FormatListBulletedRounded';
import PersonIcon from '@mui/icons-material/PersonRounded';
import { Badge, Box, Button, Skeleton, Tab, Tabs } from '@mui/material';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { layout } from '../../ui/theme/layout';
import { openParticipant } from '../openParticipant';
import { ParticipantLoadError } from '../participant-record/ParticipantLoadError';
import { ParticipantRecordDialogs } from '../participant-record/ParticipantRecordDialogs';
import { ParticipantSaveControls } from '../participant-record/ParticipantSaveControls';
import { ParticipantDrawerDetailsForm } from './ParticipantDrawerDetailsForm';
import { ParticipantDrawerHeader } from './ParticipantDrawerHeader';
import type { DrawerLayoutMode } from './participantDrawerModel';
import { ParticipantDrawerPassingsSection } from './ParticipantDrawerPassingsSection';
import { useParticipantDrawer } from './ParticipantDrawerProvider';
import { ParticipantDrawerRaceSection } from './ParticipantDrawerRaceSection';
import {
  useParticipantDrawerEditor,
  type DrawerParticipant,
  type DrawerSection,
  type ParticipantDrawerEditor,
} from './useParticipantDrawerEditor';

interface ParticipantDrawerContentProps extends DrawerParticipant {
  /**
   * Comes from the measured drawer, not from the screen size. Here it selects the tab font size
   * and the short delete label.
   */
  layoutMode: DrawerLayoutMode;
}

/**
 * The parent renders on each step of a resize, but the width is not among these props. The shallow
 * comparison of `memo` can therefore skip this subtree until the layout mode or the participant
 * changes.
 */
export const ParticipantDrawerContent = memo(function ParticipantDrawerContent(
  props: ParticipantDrawerContentProps,
) {
  // Separates the layout from the props that identify the participant, so that the editor gets
  // only the latter.
  const { layoutMode, ...shown } = props;
  const { eventToken, participantToken } = shown;
  const { t } = useTranslation();
  const drawer = useParticipantDrawer();
  const editor = useParticipantDrawerEditor(shown);
  // `activeSection` also decides who scrolls. For passings the body hides its overflow, so that
  // section has to scroll by itself. The other sections scroll in the body.
  const { form, participant, activeSection } = editor;

  // Handed to `requestOpenInTab` instead of being called directly, so the drawer controls whether
  // and when the tab opens. The token is written after the spread, so it wins over the one in
  // `participant` and is present even if `participant` is undefined.
  const openTab = () =>
    openParticipant({ ...participant, participant_token: participantToken }, { inTab: true });

  return (
    <Box sx={{ height: 1, display: 'flex', flexDirection: 'column' }}>
      <ParticipantDrawerHeader
        eventToken={eventToken}
        editor={editor}
        layoutMode={layoutMode}
        onOpenInTab={() => drawer.requestOpenInTab(openTab)}
        onClose={drawer.requestClose}
      />
      <Tabs
        variant="fullWidth"
        value={activeSection}
        onChange={(_event, section: DrawerSection) => editor.setActiveSection(section)}
        sx={{
          minHeight: 42,
          flexShrink: 0,
          borderBottom: 1,
          borderColor: 'divider',
          '& .MuiTab-root': {
            minHeight: 42,
            textTransform: 'none',
            fontSize: layoutMode === 'narrow' ? '0.8rem' : '0.875rem',
          },
        }}
      >
        <Tab
          value="details"
          iconPosition="start"
          icon={<PersonIcon fontSize="small" />}
          label={t('Details')}
        />
        <Tab value="race" iconPosition="start" icon={<RaceIcon fontSize="small" />} label={t('Race')} />
        <Tab
          value="passings"
          iconPosition="start"
          icon={
            <Badge
              badgeContent={editor.participantPassings.length}
              max={999}
              color="primary"
              anchorOrigin={{ vertical: 'top', horizontal: 'left' }}
            >
              <PassingsIcon fontSize="small" />
            </Badge>
          }
          label={t('Passings')}
        />
      </Tabs>
      <Box
        sx={{
          flex: 1,
          minHeight: 0,
          overflowY: activeSection === 'passings' ? 'hidden' : 'auto',
          scrollbarGutter: 'stable',
          p: 1.5,
          pr: `${layout.clocksTabWidth}px`,
        }}
      >
        <DrawerBody eventToken={eventToken} editor={editor} layoutMode={layoutMode} />
      </Box>
      <Box
        component="footer"
        sx={{
          display: 'flex',
          justifyContent: 'space-between',
          gap: 1,
          px: 1.5,
          py: 1,
          borderTop: 1,
          borderColor: 'divider',
        }}
      >
        <Button
          variant="text"
          size="small"
          color="error"
          startIcon={<DeleteIcon />}
          disabled={!editor.record}
          onClick={() => editor.openDialog('delete')}
        >
          {t(layoutMode === 'narrow' ? 'Delete' : 'Delete participant')}
        </Button>
        <ParticipantSaveControls
          compact
          dirty={form.isDirty}
          pending={form.isSaving}
          ready={form.isReady}
          onSave={() => void editor.save()}
        />
      </Box>
      <ParticipantRecordDialogs
        event_token={eventToken}
        participant={editor.record}
        changes={editor.changes}
        raceWarning={form.raceWarning}
        dialog={editor.dialog}
        closeDialog={() => editor.openDialog(null)}
      />
    </Box>
  );
});

interface DrawerBodyProps {
  eventToken: string;
  editor: ParticipantDrawerEditor;
  layoutMode: DrawerLayoutMode;
}

/**
 * The order of the checks matters: the sections after the first two returns are rendered only with
 * a loaded record.
 */
function DrawerBody(props: DrawerBodyProps) {
  const { editor } = props;
  if (editor.isLoading) return <Skeleton variant="rounded" height={260} />;
  // Depends on the missing record and not on the error, so an error from a later refresh does not
  // replace a form that is already shown.
  if (!editor.record) {
    return <ParticipantLoadError error={editor.error} onRetry={editor.refreshParticipantDetails} />;
  }
  if (editor.activeSection === 'details') return <ParticipantDrawerDetailsForm {...props} />;
  if (editor.activeSection === 'race') return <ParticipantDrawerRaceSection editor={editor} />;
  // The remaining section is passings, so a new `DrawerSection` value would end up here unless it
  // gets its own check above.
  return <ParticipantDrawerPassingsSection {...props} />;
}
