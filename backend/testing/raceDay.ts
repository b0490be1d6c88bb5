import { expect, vi } from 'vitest';
import type { EventStore } from '../storage/eventStore';
import type { StoredParticipant, StoredRace } from '../storage/records';
import type { TestBackend } from './testBackend';

/** Accepts "10:00:05" or "10:00:05.250". */
export const at = (time: string) => `2025-06-01T${time}${time.includes('.') ? '' : '.000'}`;

export async function runAt(time: string, act: () => Promise<unknown>): Promise<void> {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(at(time)) });
  try {
    await act();
  } finally {
    vi.useRealTimers();
  }
}

export const CLASSICAL: Partial<StoredRace> = {
  timing_format: 'CLASSICAL',
  start_creation_mode: 'RACE_START_TIME',
  auto_create_missing_start: true,
  allow_finish_without_start: true,
  checkpoints: [
    { checkpoint_token: 'S', checkpoint_type: 'START', lap_id: 0 },
    { checkpoint_token: 'M', checkpoint_type: 'INTERMEDIATE', lap_id: 1 },
    { checkpoint_token: 'F', checkpoint_type: 'FINISH', lap_id: 9999 },
  ],
};
export const LAPS: Partial<StoredRace> = {
  timing_format: 'TIME_TRIAL',
  checkpoints: [
    { checkpoint_token: 'X', checkpoint_type: 'SECTOR', lap_id: 1, sector_seq: 1, closes_lap: false },
    { checkpoint_token: 'G', checkpoint_type: 'LAP_GATE', lap_id: 1, sector_seq: 2, closes_lap: true },
  ],
};

interface ResultRow {
  bib: string;
  rankings: { global_rank: number | null };
  segments?: { name: string; segment_time_millis: number | null }[];
  laps?: { lap_time_millis: number | null }[];
  total_elapsed_time_millis?: number;
}

export type RaceDayArguments = [
  race: Partial<StoredRace>,
  participants: Partial<StoredParticipant>[],
  ranking?: 'gun' | 'chip',
];

let events = 0;
/** The race started at 10:00. It and its checkpoints are open, and each checkpoint has a reader. */
export async function createRaceDay(
  backend: TestBackend,
  race: Partial<StoredRace>,
  participants: Partial<StoredParticipant>[],
  ranking: 'gun' | 'chip' = 'chip',
) {
  events += 1;
  const event_token = `E${events}`;
  const checkpoints = ['S', 'M', 'F', 'C', 'X', 'G'];
  const store: EventStore = backend.backend.database.createEvent(
    { event_token, company_api_token: backend.backend.accounts.stored!.company_api_token, name: 'Test' },
    {
      put: {
        races: [
          {
            race_token: 'R',
            name: 'Race',
            process_passings: true,
            start_mode: 'INDIVIDUAL',
            start_timestamp: at('10:00:00'),
            ...race,
          },
        ],
        checkpoints: checkpoints.map((checkpoint_token) => ({
          checkpoint_token,
          name: checkpoint_token,
          process_passings: true,
          bounce_time: 60,
        })),
        devices: checkpoints.map((checkpoint) => ({
          device_token: `reader-${checkpoint}`,
          process_passings: true,
          bounce_time: 10,
          checkpoints: [checkpoint],
        })),
        segments: ['gun', 'chip'].map((segment_token) => ({
          segment_token,
          race_token: 'R',
          name: segment_token,
          checkpoint_from: segment_token === 'gun' ? 'GUNSHOT' : 'S',
          lap_from: 0,
          checkpoint_to: 'F',
          lap_to: 9999,
          race_order_segment: segment_token === ranking,
        })),
        groups: [
          { label: 'W2', time_difference: -600 },
          { label: 'LATE', time_difference: 120 },
        ],
        participants: participants.map((participant) => ({
          participant_token: participant.bib!,
          chip: `E${participant.bib}`,
          race_token: 'R',
          status: 'NOT_STARTED',
          ...participant,
        })),
      },
    },
  );
  const call = (name: string, variables: Record<string, unknown> = {}) =>
    backend.call(name, { event_token, ...variables });
  const control = (name: string, variables: Record<string, unknown> = {}) =>
    call(name, { race_token: 'R', ...variables });

  return {
    event_token,
    store,
    call,
    control,
    /** Imports readings in the order of arrival. "E12 F 10:40:00" contains a chip, a checkpoint and a time. */
    async read(...reads: string[]) {
      const passings = reads.map((read) => {
        const [chip, checkpoint, time = ''] = read.split(' ');
        return { chip, timestamp: at(time), device_token: `reader-${checkpoint}` };
      });
      expect(await call('AddPassingsFromListV2', { passings })).toBe('SUCCESS');
    },
    /**
     * Returns passings such as "F 10:40:00 VALID 9999 2400000" (checkpoint, time, status, lap, race time in
     * milliseconds), and then the participant's status.
     */
    async classified(participant_token: string): Promise<string[]> {
      const passings = await backend.call('GetPassingsByParticipant', { event_token, participant_token });
      const lines = passings
        .toSorted((a, b) => (a.timestamp! < b.timestamp! ? -1 : 1))
        .map(({ timestamp, checkpoint_token, status, lap_id, race_time_millis }) =>
          [
            checkpoint_token,
            timestamp!.slice(11).replace('.000', ''),
            status,
            lap_id ?? '-',
            race_time_millis,
          ].join(' '),
        );
      const participant = store.participants.get(participant_token);
      expect(participant?.participant_status ?? 'NOT_STARTED').toBe(participant?.status);
      return [...lines, participant?.status ?? ''];
    },
    /** Returns "bib rank time" or, in a laps race, "bib rank total laps". */
    async results(): Promise<string[]> {
      const page = {
        kind: store.races.get('R')?.timing_format,
        include_non_finishers: true,
        offset: 0,
        limit: 50,
      };
      const { items } = JSON.parse(
        await backend.call('GetResultsByRacePage', { event_token, race_token: 'R', ...page }),
      ) as { items: ResultRow[] };
      return items.map(({ bib, rankings, segments, laps, total_elapsed_time_millis }) => {
        const rank = rankings.global_rank ?? '-';
        if (!laps) {
          const chip = segments?.find(({ name }) => name === 'chip')?.segment_time_millis;
          return `${bib} ${rank} ${chip ?? '-'}`;
        }
        const times = laps.map(({ lap_time_millis }) => lap_time_millis ?? 'open').join('+');
        return `${bib} ${rank} ${total_elapsed_time_millis} ${times}`;
      });
    },
    async setOpen(process_passings: boolean) {
      expect(await control('SaveRace', { race: { process_passings } })).toBe('SUCCESS');
    },
    tokenOf(time: string, status?: string): string {
      const found = [...store.passings.values()].filter(
        (passing) => passing.timestamp === at(time) && (!status || passing.status === status),
      );
      expect(found).toHaveLength(1);
      return found[0]!.passing_token;
    },
  };
}
