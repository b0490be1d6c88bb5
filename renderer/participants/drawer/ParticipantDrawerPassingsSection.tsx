/*
 * Feeds the passings section from the drawer's editor, which supplies the participant, the race,
 * the passings and the functions that read them again. Only the checkpoints are read here, by
 * event token. For a time trial whose race has `initial_finish_crossing`, the section also gets a
 * control for the form field `tt_initial_section_missing`; in other cases it gets null.
 */
import { useEventCheckpoints } from '../../domain/stores/useEventData';
import { ParticipantPassingsSection } from '../detail-sections/ParticipantPassingsSection';
import type { DrawerLayoutMode } from './participantDrawerModel';
import type { ParticipantDrawerEditor } from './useParticipantDrawerEditor';

interface ParticipantDrawerPassingsSectionProps {
  eventToken: string;
  editor: ParticipantDrawerEditor;
  layoutMode: DrawerLayoutMode;
}

export function ParticipantDrawerPassingsSection(props: ParticipantDrawerPassingsSectionProps) {
  const { eventToken, editor, layoutMode } = props;
  const { checkpoints } = useEventCheckpoints(eventToken);
  const { record, race, isTimeTrial } = editor;
  const { form, change, isSaving } = editor.form;
  return (
    <ParticipantPassingsSection
      fullWidth
      event_token={eventToken}
      participant={record!}
      participantPassingsDetails={editor.participantPassings}
      refetchParticipantPassingsDetails={editor.refetchPassings}
      refetchParticipantDetails={editor.refreshParticipantDetails}
      race={race}
      checkpoints={checkpoints}
      isTT={isTimeTrial}
      drawerLayoutMode={layoutMode}
      initialReadingControl={
        isTimeTrial && race?.initial_finish_crossing
          ? {
              checked: form.tt_initial_section_missing,
              disabled: isSaving,
              // The form holds the value: a change goes in through `change` and comes back as
              // `checked`.
              onChange: (isMissing) => change({ tt_initial_section_missing: isMissing }),
            }
          : null
      }
    />
  );
}
