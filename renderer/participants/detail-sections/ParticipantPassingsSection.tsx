/*
 * Puts the passings grid into a titled card and connects it with the dialog for adding a passing.
 * The one piece of state is whether that dialog is open: the toolbar of the grid opens it, and the
 * dialog closes itself through its handler. Timekeeping comes from the app configuration,
 * everything else from the props. A drawer layout mode changes the look and height of the card.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import type { Checkpoint, Participant, Passing, Race } from '../../domain/generated/records';
import { AddPassingDialog } from '../add-passing/AddPassingDialog';
import type { InitialReadingControl } from './InitialReadingMissingSwitch';
import { ParticipantPassingsGrid, type ParticipantPassingsGridProps } from './ParticipantPassingsGrid';
import { SectionCard } from './SectionCard';

interface ParticipantPassingsSectionProps {
  event_token: string;
  participant: Participant;
  participantPassingsDetails?: readonly Passing[];
  /**
   * Goes to the grid, which calls it after its own changes. The dialog for adding a passing does
   * not receive it.
   */
  refetchParticipantPassingsDetails: () => unknown;
  refetchParticipantDetails?: () => unknown;
  refetchRaceResults?: () => unknown;
  /** If the race is null, passings cannot be added. */
  race: Race | null;
  checkpoints: readonly Checkpoint[];
  isTT?: boolean;
  initialReadingControl?: InitialReadingControl | null;
  /**
   * Chooses between 100% and 70%, and counts only if `width` is not given.
   */
  fullWidth?: boolean;
  /**
   * Wins over `fullWidth` unless it is null or undefined; even 0 is used as given.
   */
  width?: number | string | null;
  /** Set in the participant drawer, where the grid fills the available height. */
  drawerLayoutMode?: ParticipantPassingsGridProps['drawerLayoutMode'];
}

/**
 * One shared array, so that renders without passings pass the same reference. A literal `[]` as
 * the default would be new on each render and look like changed data to hooks that compare it.
 */
const noPassings: readonly Passing[] = [];

/** The parent component refetches the passings when new readings arrive. */
export function ParticipantPassingsSection(props: ParticipantPassingsSectionProps) {
  const { event_token, participant, participantPassingsDetails = noPassings, race, checkpoints } = props;
  const { refetchParticipantPassingsDetails, refetchParticipantDetails, refetchRaceResults } = props;
  const { isTT, initialReadingControl, fullWidth = false, width, drawerLayoutMode } = props;
  // True for any mode, false for both null and undefined. Outside the drawer the grid gets an
  // undefined height, so its own default of 300 applies.
  const inDrawer = drawerLayoutMode != null;
  const { t } = useTranslation();
  const { eventConfig } = useAppConfiguration();
  // The setter reaches the grid only if there is a race. Without one, the toolbar disappears
  // together with the dialog, so nothing can set this to true.
  const [isAddingPassing, setOpenAddPassingDialog] = useState(false);

  return (
    <SectionCard
      title={t('Passings')}
      outlined={inDrawer}
      width={width ?? (fullWidth ? '100%' : '70%')}
      height={inDrawer ? '100%' : undefined}
    >
      <ParticipantPassingsGrid
        event_token={event_token}
        participant_token={participant.participant_token ?? ''}
        participant_chip={participant.chip}
        passings={participantPassingsDetails}
        timekeeping={eventConfig?.timekeeping}
        refetchRaceResults={refetchRaceResults}
        refetchParticipantDetails={refetchParticipantDetails}
        refetchParticipantPassings={refetchParticipantPassingsDetails}
        isTT={isTT}
        initialReadingControl={initialReadingControl}
        drawerLayoutMode={drawerLayoutMode}
        height={inDrawer ? '100%' : undefined}
        setOpenAddPassingDialog={race ? setOpenAddPassingDialog : undefined}
      />
      {race && (
        <AddPassingDialog
          open={isAddingPassing}
          handleClose={() => setOpenAddPassingDialog(false)}
          event_token={event_token}
          participant={participant}
          race={race}
          checkpoints={checkpoints}
          refetchRaceResults={refetchRaceResults}
        />
      )}
    </SectionCard>
  );
}
