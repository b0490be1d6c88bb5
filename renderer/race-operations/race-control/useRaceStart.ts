/*
 * Holds the editable start date and time of a race and stores it, for one race or for all open
 * races at once. `entry` is what the fields show and `committed` is the start last known to be
 * stored, so their difference tells whether there is something to save. A new race or a new stored
 * start overwrites both during render, and while "Now" is on, a timer rewrites `entry` every
 * second. `set` checks the entry, sends one of two mutations and moves `committed` forward only
 * after success.
 */
import { useMutation } from '@apollo/client/react';
import { useEffect, useRef, useState } from 'react';
import {
  GetRaceInfoDocument,
  GetRacesListDocument,
  SaveRaceDocument,
  SetGunTimeNowDocument,
} from '../../data/generated/graphql';
import { isSaved, succeeds } from '../../data/mutationResults';
import { toLocalIsoString } from '../../domain/formats/dates';
import type { Race } from '../../domain/generated/records';
import { inputEventTime } from '../../ui/inputEventTime';
import { showErrorToast, showSuccessToast } from '../../ui/toasts/toasts';
import {
  EMPTY_START,
  isSameStart,
  isToday,
  startErrors,
  startTimestamp,
  toStartFields,
} from './raceStartModel';

export interface RaceStartProps {
  event_token: string;
  /** "bulk-gun-time" starts all open races that have no start time yet. */
  mode?: 'single-race' | 'bulk-gun-time';
  /** If the race is briefly missing, for example during a refetch, the last race is used. */
  race?: Pick<Race, 'race_token' | 'start_timestamp'> | null;
  /** Whether there is a race to start. Used only with "bulk-gun-time". */
  actionEnabled?: boolean;
}

/** NO_ELIGIBLE_RACES also counts as success, because no race was left to start. */
const GUN_NOTICES: Record<string, string | undefined> = {
  SUCCESS: 'Gun time set for open races',
  NO_ELIGIBLE_RACES: 'All processing races already have a gun time',
};

const refetch = { refetchQueries: [GetRaceInfoDocument, GetRacesListDocument] };

export function useRaceStart({ event_token, mode, race, actionEnabled = true }: RaceStartProps) {
  const isBulk = mode === 'bulk-gun-time';
  const [lastRace, setLastRace] = useState(race);
  const [committed, setCommitted] = useState(() => toStartFields(race?.start_timestamp));
  const [entry, setEntry] = useState(committed);
  const [errors, setErrors] = useState(EMPTY_START);
  /** The exact time of the click on "Now", because the fields have no milliseconds. */
  const pressedAt = useRef<Date | null>(null);
  const [isNow, setNow] = useState(false);
  const [saveRace, { loading: isSaving }] = useMutation(SaveRaceDocument, refetch);
  const [setGunTimeNow, { loading: isFiring }] = useMutation(SetGunTimeNowDocument, refetch);

  const isOtherRace = race?.race_token !== lastRace?.race_token;
  // Setting state during render makes React render again at once, before outdated fields reach the
  // screen. `setLastRace` makes this condition false on the next pass; without it the render would
  // loop.
  if (race && (isOtherRace || race.start_timestamp !== lastRace?.start_timestamp)) {
    const stored = toStartFields(race.start_timestamp);
    setLastRace(race);
    // A start that was just saved here must not replace what the operator has typed since then.
    if (isOtherRace || !isSameStart(stored, committed)) {
      setCommitted(stored);
      setEntry(stored);
      setErrors(EMPTY_START);
      setNow(false);
    }
  }

  // Read from `lastRace`, so a missing `race` prop doesn't disable the fields.
  const race_token = lastRace?.race_token;
  const isEnabled = isBulk ? Boolean(event_token) && actionEnabled : Boolean(race_token);
  const isBusy = isSaving || isFiring;
  if (isNow && !isEnabled) setNow(false);
  const isChanged = !isSameStart(entry, committed);
  // In bulk mode any entered time is enough, even one equal to `committed`, so the same time can
  // be sent twice in a row.
  const isReady = isBulk ? isNow || entry.time !== '' : isChanged;

  const followClock = () => setEntry(toStartFields(new Date()));
  useEffect(() => {
    if (!isNow) return undefined;
    const timer = setInterval(followClock, 1000);
    return () => clearInterval(timer);
  }, [isNow]);

  function toggleNow(): void {
    setErrors(EMPTY_START);
    // The first tick comes only after a second, so the fields are filled here at once. Switching
    // off brings back the stored start if it is complete; otherwise the last clock time stays for
    // editing.
    if (!isNow) followClock();
    else if (committed.date && committed.time) setEntry(committed);
    setNow(!isNow);
  }

  function change(name: 'date' | 'time', text: string): void {
    // The next tick would overwrite typed text.
    if (isNow) return;
    setEntry((before) => ({ ...before, [name]: text }));
    setErrors((before) => ({ ...before, [name]: '' }));
  }

  /** Returns whether the start was stored. */
  async function saveStart(start_timestamp: string): Promise<boolean> {
    const variables = { event_token, race_token: race_token!, race: { start_timestamp } };
    if (!(await succeeds(saveRace({ variables }), 'saveRace', isSaved))) return false;
    showSuccessToast('Race start information saved');
    return true;
  }

  async function fireGun(start_timestamp: string): Promise<boolean> {
    const answer = (await setGunTimeNow({ variables: { event_token, start_timestamp } })).data?.setGunTimeNow;
    const notice = GUN_NOTICES[answer ?? ''];
    if (!notice) showErrorToast('Unable to set gun time now');
    else showSuccessToast(notice);
    return notice !== undefined;
  }

  async function set(event: { timeStamp: number }): Promise<void> {
    if (!isEnabled || isBusy) return;
    const moment = inputEventTime(event);
    const today = toStartFields(moment);
    // A typed bulk start takes today's date, whatever date `entry` holds.
    const wanted = isNow ? today : isBulk ? { ...entry, date: today.date } : entry;
    if (!isNow) {
      const found = startErrors(wanted);
      setErrors(found);
      if (found.date || found.time) return;
    }

    // If the request fails, the operator can send the same time again.
    setEntry(wanted);
    setNow(false);
    if (isNow) pressedAt.current = moment;
    // Example: "Now" is set at 10:15:30.482 and the request fails. The fields keep 10:15:30, so a
    // second attempt still matches the press and sends the exact moment. If the operator changes
    // the time to 10:15:31, the match fails and the typed time is sent.
    const pressed = pressedAt.current;
    const isPressed = pressed !== null && isSameStart(toStartFields(pressed), wanted);
    const start = isPressed ? toLocalIsoString(pressed) : startTimestamp(wanted);
    const isDone = await (isBulk ? fireGun(start) : saveStart(start)).catch(showErrorToast);
    if (!isDone) return;
    pressedAt.current = null;
    // When the refetch delivers this same start, it equals `committed` and leaves newer typing
    // alone.
    setCommitted(wanted);
  }

  return {
    isBulk,
    entry,
    errors,
    isEnabled,
    isBusy,
    isNow,
    isLocked: !isEnabled || isBusy || isNow,
    canSet: isEnabled && !isBusy && isReady,
    isOtherDate: entry.date !== committed.date,
    isToday: isToday(entry),
    change,
    toggleNow,
    set,
  };
}
