import { stripTimeZone } from '../../renderer/domain/formats/stripTimeZone';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { PexlaAction } from '../../renderer/domain/generated/records';

export const LONGEST_TEXT = 500;
const MOST_SECONDS = 24 * 3600;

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

/** What each kind of action cannot do without. */
const NEEDED = new Map<unknown, (keyof JudgeReport)[]>([
  ['PENALTY_BONUS', ['bib', 'seconds']],
  ['STATUS_CHANGE', ['bib', 'status']],
  ['RACE_NOTIFICATION', []],
  ['TEAM_CHAT', ['chat_message']],
]);

/** The app names each action, so that it can send one again whose answer was lost. */
type JudgeReport = Pick<PexlaAction, Exclude<(typeof TEXTS)[number], 'action_id'> | 'seconds'> & {
  action_id: string;
  action_type: string;
};

/** What a judge's app has posted, or why it is refused. */
export function readJudgeReport(body: string): JudgeReport | string {
  const posted = parseRecord(body);
  if (!posted) return 'An action is a JSON object.';
  const isText = (value: unknown) => typeof value === 'string' && value.length <= LONGEST_TEXT;
  const given = TEXTS.filter((name) => posted[name] != null);
  const wrong = given.find((name) => !isText(posted[name]));
  if (wrong) return `"${wrong}" is a text of at most ${LONGEST_TEXT} characters.`;
  const { seconds = null } = posted;
  if (seconds !== null && (typeof seconds !== 'number' || Math.abs(seconds) > MOST_SECONDS)) {
    return `"seconds" is a number of at most ${MOST_SECONDS}.`;
  }

  const texts = Object.fromEntries(given.map((name) => [name, (posted[name] as string).trim()]));
  const report = { ...texts, seconds } as JudgeReport;
  const needed = NEEDED.get(report.action_type);
  if (!needed) return `"action_type" is one of ${[...NEEDED.keys()].join(', ')}.`;
  const missing = (['action_id', ...needed] as const).find((name) => !report[name]);
  if (missing) return `"${missing}" is missing.`;
  const { timestamp } = report;
  const now = new Date();
  // With a zone it names a moment, without one what the clocks at the venue show.
  const hasZone = timestamp && stripTimeZone(timestamp) !== timestamp;
  const time = wallClockMillis(hasZone ? new Date(timestamp) : (timestamp ?? now));
  if (time === null) return '"timestamp" cannot be read.';
  // A report from the future, by a wrong clock, would overrule all that come after it.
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
