import type { PexlaAction } from '../../renderer/domain/generated/records';
import type { CloudDatabase } from '../cloudDatabase';

const TABLES = `
  CREATE TABLE IF NOT EXISTS race_actions (
    number INTEGER PRIMARY KEY AUTOINCREMENT,
    company_api_token TEXT NOT NULL,
    event_token TEXT NOT NULL,
    action_type TEXT NOT NULL,
    source_action_id TEXT NOT NULL UNIQUE,
    action TEXT NOT NULL
  ) STRICT;
`;

const PAGE = 200;

export type RaceAction = PexlaAction & { source_action_id: string; event_token: string; action_type: string };

interface NumberedAction {
  number: number;
  /** JSON text. */
  action: string;
}

/** Numbered in the order of arrival. */
export class RaceActions {
  constructor(private readonly database: CloudDatabase) {
    database.exec(TABLES);
  }

  add(company: string, action: RaceAction): boolean {
    const { changes } = this.database
      .prepare(
        `INSERT INTO race_actions (company_api_token, event_token, action_type, source_action_id, action)
         VALUES (?, ?, ?, ?, ?) ON CONFLICT DO NOTHING`,
      )
      .run(company, action.event_token, action.action_type, action.source_action_id, JSON.stringify(action));
    return changes > 0;
  }

  removeOfEvent(eventToken: string): void {
    this.database.prepare('DELETE FROM race_actions WHERE event_token = ?').run(eventToken);
  }

  ofCompany(company: string, after: number): NumberedAction[] {
    return this.database
      .prepare(
        'SELECT number, action FROM race_actions WHERE company_api_token = ? AND number > ? ORDER BY number LIMIT ?',
      )
      .all(company, after, PAGE) as NumberedAction[];
  }

  chatOf(company: string, eventToken: string, after: number): NumberedAction[] {
    return this.database
      .prepare(
        `SELECT number, action FROM race_actions
         WHERE company_api_token = ? AND event_token = ? AND action_type = 'TEAM_CHAT' AND number > ?
         ORDER BY number LIMIT ?`,
      )
      .all(company, eventToken, after, PAGE) as NumberedAction[];
  }
}
