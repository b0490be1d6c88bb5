import { stripTimeZone } from '../../renderer/domain/formats/stripTimeZone';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { PexlaAction } from '../../renderer/domain/generated/records';

export const MAX_TEXT_LENGTH = 500;
const MAX_SECONDS = 24 * 3600;

const TEXTS = [
  'action_id',
  'action_type',
  'judge_name',
  'bib',
  'status',
  'reason',
  'notification_category',
  'notification_title',
  'notification_comment',
  'chat_message',
  'timestamp',
] as const;

const REQUIRED_FIELDS = new Map<unknown, (keyof JudgeReport)[]>([
  ['PENALTY_BONUS', ['bib', 'seconds']],
  ['STATUS_CHANGE', ['bib', 'status']],
  ['RACE_NOTIFICATION', []],
  ['TEAM_CHAT', ['chat_message']],
]);

/** With an id for each action, the app can resend an action whose response was lost. */
type JudgeReport = Pick<PexlaAction, Exclude<(typeof TEXTS)[number], 'action_id'> | 'seconds'> & {
  action_id: string;
  action_type: string;
};

/** Returns the reason as a string if the action is refused. */
export function readJudgeReport(body: string): JudgeReport | string {
  const posted = parseRecord(body);
  if (!posted) return 'An action is a JSON object.';
  const isText = (value: unknown) => typeof value === 'string' && value.length <= MAX_TEXT_LENGTH;
  const given = TEXTS.filter((name) => posted[name] != null);
  const wrong = given.find((name) => !isText(posted[name]));
  if (wrong) return `"${wrong}" is a text of at most ${MAX_TEXT_LENGTH} characters.`;
  const { seconds = null } = posted;
  if (seconds !== null && (typeof seconds !== 'number' || Math.abs(seconds) > MAX_SECONDS)) {
    return `"seconds" is a number of at most ${MAX_SECONDS}.`;
  }

  const texts = Object.fromEntries(given.map((name) => [name, (posted[name] as string).trim()]));
  const report = { ...texts, seconds } as JudgeReport;
  const required = REQUIRED_FIELDS.get(report.action_type);
  if (!required) return `"action_type" is one of ${[...REQUIRED_FIELDS.keys()].join(', ')}.`;
  const missing = (['action_id', ...required] as const).find((name) => !report[name]);
  if (missing) return `"${missing}" is missing.`;
  const { timestamp } = report;
  const now = new Date();
  // A time with a zone is an exact moment. A time without one is the local time at the venue.
  const hasZone = timestamp && stripTimeZone(timestamp) !== timestamp;
  const time = wallClockMillis(hasZone ? new Date(timestamp) : (timestamp ?? now));
  if (time === null) return '"timestamp" cannot be read.';
  // A wrong clock could put a report into the future, where it would override all later reports.
  return { ...report, timestamp: formatWallClock(Math.min(time, wallClockMillis(now)!)) };
}

function parseRecord(text: string): Record<string, unknown> | null {
  try {
    const value: unknown = JSON.parse(text);
    return typeof value === 'object' ? (value as Record<string, unknown> | null) : null;
  } catch {
    return null;
  }
}
