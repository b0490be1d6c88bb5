/*
 * Renders the numbered setup cards, from creating checkpoints to opening a race dashboard, each
 * with the buttons that carry out its step. Texts, step order and the highlighted step come from
 * the setup steps model, while the buttons are built here and matched to the cards by step key.
 * The facts decide which buttons are enabled, so each record created can unlock later steps.
 * Dialogs get only creation props, and their open state lives in the button that opens them.
 */
import { type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { openEventDashboard, openRaceDashboard } from '../../tabs/openTabs';
import { lazyComponent } from '../../ui/lazyComponent';
import { DevicePickers } from './DevicePickers';
import { DialogButton, GuideButton, RaceButton } from './guideButtons';
import { WelcomeGuideStepCard } from './GuideCards';
import type { GuideFacts } from './guideFacts';
import { CardGrid, stepIcons } from './guideParts';
import { describeSteps, highlightedStep, SETUP_STEPS, type SetupStep } from './setupStepsModel';

/**
 * The import sits inside a function, so evaluating this module does not fetch the dialog's code.
 * The dialogs below follow the same pattern.
 */
const CheckpointDialog = lazyComponent(
  () => import('../../event-design/checkpoint-dialog/CheckpointDialog'),
  'CheckpointDialog',
);

const ClassicalRaceDialog = lazyComponent(
  () => import('../../event-design/race-dialog/ClassicalRaceDialog'),
  'ClassicalRaceDialog',
);

const TimeTrialRaceDialog = lazyComponent(
  () => import('../../event-design/race-dialog/TimeTrialRaceDialog'),
  'TimeTrialRaceDialog',
);

const SegmentDialog = lazyComponent(
  () => import('../../event-design/segment-dialog/SegmentDialog'),
  'SegmentDialog',
);

const NewParticipantDialog = lazyComponent(
  () => import('../../participants/new-participant/NewParticipantDialog'),
  'NewParticipantDialog',
);

/**
 * Takes no open prop, unlike the other dialogs here. The import button therefore renders it only
 * while open is true, and closing unmounts it together with its local state.
 */
const ParticipantsImportDialog = lazyComponent(
  () => import('../../participants/import/ParticipantsImportDialog'),
  'ParticipantsImportDialog',
);

interface SetupChecklistProps {
  event_token: string;
  /**
   * Used only by the device pickers; the other actions need just the event token.
   */
  company_api_token: string;
  facts: GuideFacts;
}

/** The guide only creates records, so its dialogs have no edited record to reset when they close. */
const noop = () => {};

export function SetupChecklist({ event_token, company_api_token, facts }: SetupChecklistProps) {
  const { t } = useTranslation();
  const { has, checkpoints, races, segments, hasAssignedParticipants } = facts;
  // Shared by both race dialogs and the segment dialog, so they work with the same lists as the
  // cards.
  const design = { event_token, races, checkpoints };
  // A null raceToEdit means that the dialog starts a new race. The setter is still passed, but has
  // nothing to reset.
  const newRace = { ...design, raceToEdit: null, setRaceToEdit: noop };

  // Keyed by SetupStep, so a step added to that type does not compile until it has an action here.
  // Races need a checkpoint and segments need a classical race, so an event with only time trials
  // keeps the segment button disabled. The dashboards need a participant assigned to a known race.
  // The event dashboard button appears from two races on, because with one race the race dashboard
  // button is enough.
  const actions: Record<SetupStep, ReactNode> = {
    checkpoints: (
      <DialogButton label={t('Create checkpoint')}>
        {(dialog) => (
          <CheckpointDialog
            {...dialog}
            event_token={event_token}
            checkpointToEdit={null}
            setCheckpointToEdit={noop}
          />
        )}
      </DialogButton>
    ),
    races: (
      <>
        <DialogButton label={t('Create race')} disabled={!has.checkpoints}>
          {(dialog) => <ClassicalRaceDialog {...dialog} {...newRace} />}
        </DialogButton>
        <DialogButton label={t('Create time trial')} outlined disabled={!has.checkpoints}>
          {(dialog) => <TimeTrialRaceDialog {...dialog} {...newRace} />}
        </DialogButton>
      </>
    ),
    segments: (
      <DialogButton label={t('Create segment')} disabled={!facts.hasClassicalRace}>
        {(dialog) => (
          <SegmentDialog
            {...dialog}
            {...design}
            segments={segments}
            segmentToEdit={null}
            setSegmentToEdit={noop}
          />
        )}
      </DialogButton>
    ),
    participants: (
      <>
        <DialogButton label={t('Add participant')}>
          {(dialog) => <NewParticipantDialog {...dialog} event_token={event_token} />}
        </DialogButton>
        <DialogButton label={t('Import list')} outlined>
          {({ open, handleClose }) =>
            open && <ParticipantsImportDialog event_token={event_token} onClose={handleClose} />
          }
        </DialogButton>
      </>
    ),
    devices: (
      <DevicePickers
        event_token={event_token}
        company_api_token={company_api_token}
        hasCheckpoints={has.checkpoints}
      />
    ),
    run: (
      <>
        <RaceButton
          label={t('race dashboard')}
          disabled={!hasAssignedParticipants}
          title={t('Choose a race dashboard')}
          races={races}
          onChoose={openRaceDashboard}
        />
        {races.length > 1 && (
          <GuideButton
            label={t('Event Dashboard')}
            outlined
            disabled={!hasAssignedParticipants}
            onClick={() => openEventDashboard(t)}
          />
        )}
      </>
    ),
  };

  const contents = describeSteps(facts, t);
  // Computed once for the whole list, so every card is compared with the same step.
  const highlighted = highlightedStep(facts);
  return (
    <CardGrid columns={3}>
      {SETUP_STEPS.map((step, index) => (
        <WelcomeGuideStepCard
          key={step}
          step={index + 1}
          icon={stepIcons[step]}
          content={contents[step]}
          highlighted={step === highlighted}
        >
          {actions[step]}
        </WelcomeGuideStepCard>
      ))}
    </CardGrid>
  );
}
