import type { RacePause } from '../../renderer/domain/generated/records';
import { RACE_TIMING_FORMAT } from '../../renderer/domain/rules/domainConstants';
import type { Resolvers } from '../generated/resolvers';
import { Refusal, type RefusalReason } from '../refusals';
import type { StoredRace } from '../storage/records';
import { wallClockNow } from '../storage/wallClockNow';
import { flagShownAt } from '../timing/lapsCourse';
import {
  isOpenPause,
  decisionTime,
  pausesCount,
  wallClockText,
  withoutWinner,
  withPauses,
  withWinner,
} from '../timing/raceControl';
import { TimingDraft } from '../timing/timingDraft';
import { eventOf, type BackendContext } from './backendContext';

const FLAG_FIELDS = ['checkered_by', 'checkered_at_ts', 'checkered_virtual_lap'] as const;
const PAUSE_FIELDS = ['pauses', 'flag', 'red_flag_offset_seconds'] as const;

interface RaceArguments {
  event_token: string;
  race_token: string;
}

function changeRace(
  context: BackendContext,
  { event_token, race_token }: RaceArguments,
  fields: readonly (keyof StoredRace)[],
  change: (race: StoredRace, draft: TimingDraft) => StoredRace,
  changesTiming: (race: StoredRace) => boolean = () => true,
): 'SUCCESS' {
  const { timing } = context.backend;
  const store = eventOf(context, event_token);
  const race = store.races.get(race_token);
  if (!race) throw new Refusal('The race was not found.');
  const draft = new TimingDraft(store);
  draft.putRace(change(race, draft), changesTiming(race));
  timing.save(draft);
  timing.notifier.notifyRace(store, store.races.get(race_token) as StoredRace, fields);
  return 'SUCCESS';
}

function changePauses(
  context: BackendContext,
  race: RaceArguments,
  change: (pauses: RacePause[]) => RacePause[],
): 'SUCCESS' {
  const changed = (stored: StoredRace) => withPauses(stored, change(stored.pauses ?? []));
  return changeRace(context, race, PAUSE_FIELDS, changed, pausesCount);
}

function onlyLapsRace(race: StoredRace): void {
  if (race.timing_format !== RACE_TIMING_FORMAT.TIME_TRIAL) {
    throw new Refusal('Only a laps race has a checkered flag.');
  }
}

export const raceControlResolvers: Resolvers = {
  Mutation: {
    setGunTimeNow: async (_root, { event_token, start_timestamp }, context) => {
      const { timing } = context.backend;
      const store = eventOf(context, event_token);
      const gun = start_timestamp ? wallClockText(start_timestamp) : wallClockNow();
      if (!gun) throw new Refusal('The start time is not valid.');
      const waiting = [...store.races.values()].filter(
        (race) => race.process_passings && !race.start_timestamp,
      );
      if (waiting.length === 0) return 'NO_ELIGIBLE_RACES' satisfies RefusalReason;

      const draft = new TimingDraft(store);
      for (const race of waiting) draft.putRace({ ...race, start_timestamp: gun });
      const decided = timing.saveSettings(draft);
      // The race clocks can start before all passings are classified.
      for (const { race_token } of waiting)
        timing.notifier.notifyRace(store, store.races.get(race_token)!, ['start_timestamp']);
      await decided;
      return 'SUCCESS';
    },

    startRedFlag: (_root, race, context) =>
      changePauses(context, race, (pauses) => {
        if (pauses.some(isOpenPause)) throw new Refusal('The race is already paused.');
        return [...pauses, { start_ts: wallClockNow(), end_ts: null }];
      }),

    stopRedFlag: (_root, race, context) =>
      changePauses(context, race, (pauses) => {
        if (!pauses.some(isOpenPause)) throw new Refusal('The race is not paused.');
        const end_ts = wallClockNow();
        return pauses.map((pause) => (isOpenPause(pause) ? { ...pause, end_ts } : pause));
      }),

    deleteRedFlag: (_root, { pause_start_ts, ...race }, context) =>
      changePauses(context, race, (pauses) => {
        const others = pauses.filter(({ start_ts }) => start_ts !== pause_start_ts);
        if (others.length === pauses.length) throw new Refusal('The pause was not found.');
        return others;
      }),

    setParticipantAsWinner: (_root, { participant_token, ...race }, context) =>
      changeRace(context, race, FLAG_FIELDS, (stored, draft) => {
        onlyLapsRace(stored);
        const winner = draft.participant(participant_token);
        if (winner?.race_token !== stored.race_token) {
          throw new Refusal('The participant is not in this race.');
        }
        return withWinner(draft, stored, winner, wallClockNow());
      }),

    removeLapsRaceWinner: (_root, race, context) =>
      changeRace(context, race, FLAG_FIELDS, (stored, draft) => withoutWinner(draft, stored, wallClockNow())),

    finishTTRace: (_root, race, context) =>
      changeRace(context, race, FLAG_FIELDS, (stored, draft) => {
        onlyLapsRace(stored);
        if (flagShownAt(stored) === null) throw new Refusal('The race has no checkered flag yet.');
        return { ...stored, finished_at: decisionTime(draft, stored, wallClockNow()) };
      }),
  },
};
