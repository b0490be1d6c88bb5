import { useMutation } from '@apollo/client/react';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { usePassingsActions } from '../../data/event/PassingsProvider';
import {
  GetParticipantInfoDocument,
  GetPassingsByParticipantDocument,
  SavePassingDocument,
} from '../../data/generated/graphql';
import { reportLocalRecalculation } from '../../data/live/eventDataPreparation';
import { succeeds } from '../../data/mutationResults';
import { isDesktopApp } from '../../data/runMode';
import { wallClockMillis } from '../../domain/formats/wallClock';
import type { Checkpoint, Participant, Race, SavePassingInput } from '../../domain/generated/records';
import { emitPassingEvent } from '../../domain/stores/passingEvents';
import { isTimeTrialRace } from '../../domain/stores/raceResultsStore';
import { showSuccessToast } from '../../ui/toasts/toasts';
import {
  addPassingErrors,
  checkpointOptions,
  EMPTY_FORM,
  passingOf,
  raceTimingOf,
  withClock,
  withMoment,
  withRaceTime,
  type AddPassingErrors,
  type AddPassingForm,
} from './addPassingModel';

export interface AddPassingProps {
  handleClose: () => void;
  event_token: string;
  participant: Pick<
    Partial<Participant>,
    'participant_token' | 'bib' | 'chip' | 'individual_start_time' | 'group_id'
  >;
  race: Race;
  checkpoints: readonly Checkpoint[];
  refetchRaceResults?: (() => unknown) | null;
}

const refetch = { refetchQueries: [GetPassingsByParticipantDocument, GetParticipantInfoDocument] };

export function useAddPassing(props: AddPassingProps) {
  const { handleClose, event_token, participant, race, checkpoints, refetchRaceResults } = props;
  const { t } = useTranslation();
  const { eventConfig } = useAppConfiguration();
  const { refreshAllPassings } = usePassingsActions();
  const [savePassing, { loading: isSaving }] = useMutation(SavePassingDocument, refetch);
  const [form, setForm] = useState(EMPTY_FORM);
  const [errors, setErrors] = useState<AddPassingErrors>({});

  const timing = raceTimingOf(race, participant, eventConfig ?? {});
  const options = useMemo(
    () => checkpointOptions(race, checkpoints, isTimeTrialRace(race), t),
    [race, checkpoints, t],
  );

  function edit(change: (form: AddPassingForm) => AddPassingForm, ...edited: (keyof AddPassingForm)[]): void {
    setForm(change);
    setErrors((found) => ({ ...found, ...Object.fromEntries(edited.map((name) => [name, undefined])) }));
  }

  function close(): void {
    setForm(EMPTY_FORM);
    setErrors({});
    handleClose();
  }

  async function save(): Promise<void> {
    const found = addPassingErrors(form, timing);
    setErrors(found);
    if (Object.keys(found).length > 0) return;

    const passing = passingOf(form, participant, race, timing);
    if (!isDesktopApp) passing.timestamp += 'Z';
    await reportLocalRecalculation(event_token, 'action_adding_manual_passing', () => store(passing));
  }

  async function store(passing: SavePassingInput): Promise<boolean> {
    const participant_token = participant.participant_token ?? '';
    const variables = { event_token, participant_token, passing };
    if (!(await succeeds(savePassing({ variables }), 'savePassing'))) return false;
    showSuccessToast('Passing created');
    emitPassingEvent({
      source: 'manual',
      race_token: passing.race_token ?? null,
      checkpoint_token: passing.checkpoint_token ?? null,
      participant_tokens: [participant_token],
    });
    close();
    await Promise.allSettled([refetchRaceResults, refreshAllPassings].map(async (refresh) => refresh?.()));
    return true;
  }

  return {
    form,
    errors,
    timing,
    options,
    isSaving,
    setClock: (change: Partial<Pick<AddPassingForm, 'date' | 'time'>>) =>
      edit((before) => withClock(before, change, timing), ...(Object.keys(change) as 'date'[]), 'raceTime'),
    setRaceTime: (raceTime: string) =>
      edit((before) => withRaceTime(before, raceTime, timing), 'raceTime', 'date', 'time'),
    setNow: () =>
      edit((before) => withMoment(before, wallClockMillis(new Date())!, timing), 'date', 'time', 'raceTime'),
    setCheckpoint: (value: string | null) => {
      const checkpoint = options.find((option) => option.value === value) ?? null;
      edit((before) => ({ ...before, checkpoint }), 'checkpoint');
    },
    setLap: (lap: string) => edit((before) => ({ ...before, lap }), 'lap'),
    save,
    close,
  };
}
