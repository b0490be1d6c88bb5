/*
 * Builds a 10K race through backend calls, which is quicker to control than the forms, and then
 * opens it on the desktop page. openPreparedRace creates the event, checkpoints, race and runners
 * in that order, because the later calls need tokens from the earlier ones. Its result carries the
 * call function and both tokens to startWithFinish, which lets the race accept passings and
 * returns a function that records finishes.
 */
import type { RunningApplication } from './application';
import { prepareEvent, signInAsNewOperator, type BackendCall } from './operator';

/**
 * The order counts: openPreparedRace gives out the types START, INTERMEDIATE and FINISH by
 * position, and startWithFinish looks up "Finish" by its name.
 */
const POINTS = ['Start', 'Half way', 'Finish'];

export interface PreparedRace {
  call: BackendCall;
  event_token: string;
  race_token: string;
}

export async function openPreparedRace(
  application: RunningApplication,
  runners: number,
): Promise<PreparedRace> {
  const { page } = application;
  const call = await signInAsNewOperator(application);
  const event_token = await prepareEvent(call, { name: 'City Run', start_date: '2026-05-01' });
  for (const name of POINTS)
    await call('NewCheckpoint', { event_token, checkpoint: { name, bounce_time: 60 } });
  // Relies on the list keeping the order in which the checkpoints were created.
  const tokens = (await call('GetCheckpointsList', { event_token })).map((point) => point.checkpoint_token);
  const checkpoints = [
    { checkpoint_token: tokens[0], checkpoint_type: 'START', lap_id: 0 },
    { checkpoint_token: tokens[1], checkpoint_type: 'INTERMEDIATE', lap_id: 1 },
    { checkpoint_token: tokens[2], checkpoint_type: 'FINISH', lap_id: 9999 },
  ];
  await call('NewRace', { event_token, race: { name: '10K', timing_format: 'CLASSICAL', checkpoints } });
  const race_token: string = (await call('GetRacesList', { event_token }))[0]!.race_token!;
  // Bibs count from 1. With three runners, bib 1 is F and bibs 2 and 3 are M.
  const participants = Array.from({ length: runners }, (_, index) => ({
    bib: String(index + 1),
    name: `Runner ${index + 1}`,
    gender: index % 3 === 0 ? 'F' : 'M',
  }));
  await call('NewParticipantsFromList', { event_token, race_token, participants, clean: false });

  // The backend calls went past the page, so it is reloaded before the race is opened.
  await page.reload();
  await page.getByText('City Run').click();
  await page.getByRole('button', { name: 'Races' }).click();
  await page.getByText('10K', { exact: true }).click();
  await page.getByRole('timer').waitFor();
  return { call, event_token, race_token };
}

/** Starts the race at 10:00. The returned function records a finish. */
export async function startWithFinish({ call, event_token, race_token }: PreparedRace) {
  const { checkpoint_token } = (await call('GetCheckpointsList', { event_token })).find(
    ({ name }) => name === 'Finish',
  )!;
  await call('SaveCheckpoint', { event_token, checkpoint_token, checkpoint: { process_passings: true } });
  const race = {
    process_passings: true,
    start_timestamp: '2026-05-01T10:00:00.000',
    allow_finish_without_start: true,
    auto_create_missing_start: true,
    start_creation_mode: 'RACE_START_TIME',
  };
  await call('SaveRace', { event_token, race_token, race });
  const course = { checkpoint_from: 'GUNSHOT', lap_from: 0, checkpoint_to: checkpoint_token, lap_to: 9999 };
  await call('NewSegment', {
    event_token,
    segment: { name: 'Gun time', race_token, race_order_segment: true, ...course },
  });
  // Bib "1" with "10:41:00" gives a passing at 2026-05-01T10:41:00.000, which is 41 minutes after
  // the start.
  return (bib: string, time: string) =>
    call('AddManualPassingV2', {
      event_token,
      checkpoint_token,
      passing: { bib, timestamp: `2026-05-01T${time}.000` },
    });
}
