/*
 * Turns a leader's tracked position, pace and race time into display texts; a text whose inputs
 * are missing becomes null.
 */
import { formatSignedHms } from '../formats/formatSignedHms';
import { decimalText } from '../formats/pageLocale';
import { formatPaceMinutes } from '../results/pace';
import type { LiveTrackingLeader } from './trackingLeaders';

export function leaderForecast(leader: LiveTrackingLeader, routeDistanceMeters: number) {
  const { estimatedPaceSecondsPerKm: pace, currentRaceTimeMillis: raceTime } = leader;
  const metersToGo = Math.max(0, routeDistanceMeters - leader.courseDistanceMeters);
  // Seconds per kilometre equal milliseconds per metre, so no conversion is needed: 2000 m at a
  // pace of 300 gives 600,000 ms, or 10 minutes. A pace of 0 counts as unknown.
  const millisToGo = pace ? Math.round(metersToGo * pace) : null;
  const paceText = pace ? formatPaceMinutes(Math.round(pace) * 1000) : null;
  return {
    raceTime: raceTime === null ? null : formatSignedHms(Math.max(0, raceTime)),
    pace: paceText && `${paceText.padStart(5, '0')}/km`,
    distanceToGo: formatDistanceShort(metersToGo),
    finishTime: raceTime === null || millisToGo === null ? null : formatSignedHms(raceTime + millisToGo),
    timeToGo: millisToGo === null ? null : formatDurationShort(millisToGo),
  };
}

function formatDistanceShort(meters: number): string {
  return meters < 1000
    ? `${Math.round(meters)} m`
    : `${decimalText(meters / 1000, meters < 10_000 ? 1 : 0)} km`;
}

function formatDurationShort(millis: number): string {
  const seconds = Math.floor(millis / 1000);
  const [hours, minutes] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60];
  // Parts that are zero are dropped, so 3,600,000 ms gives "1h". Below one minute no part is left
  // and the seconds are shown, with "1s" as the minimum.
  const parts = [hours && `${hours}h`, minutes && `${minutes}m`].filter(Boolean);
  return parts.join(' ') || `${Math.max(1, seconds)}s`;
}
