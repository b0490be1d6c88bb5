import type { EventScreen } from '../../../renderer/domain/generated/records';
import {
  isFinishStatus,
  isOutOfRaceStatus,
  resultTimeOf,
  statusKeyOf,
} from '../../../renderer/domain/results/resultRows';
import type { CheckpointInfoView, CheckpointScreenRow } from '../../../renderer/domain/results/screenViews';
import { PARTICIPANT_STATUS } from '../../../renderer/domain/rules/domainConstants';
import { countOr, DEFAULT_CHECKPOINT_ROWS } from '../../../renderer/domain/contracts/screenOptions';
import type { StoredCheckpoint } from '../../storage/records';
import { raceTimeOf } from '../../timing/raceTime';
import type { CopiedPassing, EventCopy } from '../eventCopy';
import type { EventModel } from '../eventModel';
import type { RaceModel } from '../raceModel';
import { clockFieldsOf, epochOf, personOf, raceLabelOf, timeText } from './viewParts';

export function checkpointInfoView(model: EventModel, screen: EventScreen): CheckpointInfoView {
  const count = countOr(screen.visible_rows, DEFAULT_CHECKPOINT_ROWS);
  const selections = (screen.checkpoint_tokens ?? []).flatMap(({ race_token, checkpoint_token }) => {
    const race = model.race(race_token ?? '');
    const checkpoint = model.data.checkpoints.get(checkpoint_token ?? '');
    if (!race || !checkpoint) return [];
    const rows = race.cached(`rows of screens ${checkpoint_token} ${count}`, () =>
      race.passings
        .filter((passing) => passing.checkpoint_token === checkpoint_token)
        .sort(newestFirst)
        .slice(0, count)
        .flatMap((passing) => passingLine(model.data, race, checkpoint, passing) ?? []),
    );
    return {
      key: `${race_token}:${checkpoint_token}`,
      race_token,
      checkpoint_token,
      race_label: raceLabelOf(race),
      checkpoint_label: checkpoint.name,
      ...clockFieldsOf(race),
      rows,
    };
  });
  return { selections };
}

function newestFirst(a: CopiedPassing, b: CopiedPassing): number {
  const [first, second] = [a.timestamp ?? '', b.timestamp ?? ''];
  return first === second ? 0 : first < second ? 1 : -1;
}

function passingLine(
  { participants, groups }: EventCopy,
  race: RaceModel,
  checkpoint: StoredCheckpoint,
  passing: CopiedPassing,
): CheckpointScreenRow | null {
  const participant = participants.get(passing.participant_token ?? '');
  // A participant who was reset to "not started" keeps their readings, but is no longer in the race.
  if (!participant || participant.status === PARTICIPANT_STATUS.NOT_STARTED) return null;
  const groupOffsetSeconds = groups.get(participant.group_id ?? '')?.time_difference;
  const { bib, name, gender, category } = personOf(participant);
  return {
    id: passing.passing_token,
    bib,
    name,
    gender,
    category,
    status: participant.status,
    lapId: passing.lap_id,
    time:
      resultText(race, passing) ??
      timeText(race, raceTimeOf({ passing, race: race.race, participant, checkpoint, groupOffsetSeconds })),
    lap: race.isTimeTrial ? String(passing.lap_no || '—') : '',
    clock: passing.timestamp?.slice(11, 19),
    timestamp: epochOf(passing.timestamp),
  };
}

/** The official result at the last checkpoint may start at the start mat instead of the gun. */
function resultText(
  race: RaceModel,
  { participant_token, checkpoint_token, lap_id }: CopiedPassing,
): string | null {
  const { orderSegment, isTimeTrial } = race;
  const endsRace = checkpoint_token === orderSegment?.checkpoint_to && lap_id === orderSegment?.lap_to;
  if (isTimeTrial || !endsRace) return null;
  const row = race.resultOf(participant_token);
  const status = statusKeyOf(row ?? {});
  if (isOutOfRaceStatus(status)) return status;
  return isFinishStatus(status) ? timeText(race, resultTimeOf(row)) : null;
}
