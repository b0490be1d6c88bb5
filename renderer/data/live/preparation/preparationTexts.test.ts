/*
 * Checks the texts, the progress and the classification of statuses with tables of examples. The
 * first table runs one status through the title, the detail and the estimate together, since a
 * notice combines the three. The second covers the order of the checks in
 * classifyMaintenancePhase, and the last test covers the choice of language.
 */
import { expect, it } from 'vitest';
import type { EventMaintenanceStatus } from '../eventDataPreparation';
import { classifyMaintenancePhase } from './maintenanceStatus';
import { describeMaintenanceNotice } from './maintenanceTexts';
import { estimatePreparationProgress } from './preparationProgress';
import { preparationDetail, preparationTitle } from './preparationTexts';

/**
 * The constant assertion keeps the literal types, which the spread copies in the table need to fit
 * EventMaintenanceStatus.
 */
const action = { status: 'running', reason: 'action_recalculation' } as const;
/**
 * Returns the key itself, so the expected texts are the keys and no translations need to be
 * loaded.
 */
const t = (key: string) => key;

// The columns are the status, title, detail and progress. Several rows sit on a limit: 100 pages
// would add 125 but are capped at 82, which gives 92, and 3 ready races of 2 count as 2, which
// gives 74 + 22 = 96. The clone without a participant count gets the fallback of 8.
it.each<[EventMaintenanceStatus, string, string, number | null]>([
  [
    { ...action, stage: 'action_applying_changes' },
    'Updating race data',
    'Applying passing status change',
    null,
  ],
  [
    {
      ...action,
      stage: 'action_purging_device_passings',
      operator_ready: true,
      processed_passing_rows: 25,
      total_passing_rows: 100,
    },
    'Device purge ready',
    'Cleaning up device passings in the background · 25/100 rows',
    30,
  ],
  [
    { ...action, stage: 'action_recalculating', processed_pages: 100, processed_passing_rows: 7 },
    'Updating race data',
    'Recalculating rankings and segments · 7 rows · 100 pages',
    92,
  ],
  [{ ...action, stage: 'action_cloning_participants' }, 'Cloning event', 'Preparing cloned event', 8],
  [
    {
      ...action,
      action: 'CLONE_EVENT_DATA',
      stage: 'action_recalculating',
      race_count: 2,
      ready_race_count: 3,
    },
    'Cloning event',
    'Preparing race dashboards 2/2',
    96,
  ],
  [
    {
      ...action,
      status: 'ready',
      stage: 'action_reset_cleanup_complete',
      cleanup_scope: 'checkpoint-reset',
      processed_passing_rows: 12,
    },
    'Checkpoint reset complete',
    'Old passings cleanup complete · 12 rows',
    100,
  ],
  [
    { ...action, status: 'failed', stage: 'action_rewind_failed', error: 'No line' },
    'Passing rewind needs attention',
    'No line',
    null,
  ],
  [
    { status: 'running', stage: 'building_summary', summary_ready: true, race_count: 4, ready_race_count: 2 },
    'Preparing event data',
    'Building checkpoint and event summaries',
    78,
  ],
])('returns the title, details and progress for %j', (status, ...lines) => {
  // Comparing the three results as one array shows all differences of a row in a single failure.
  expect([
    preparationTitle(status, t),
    preparationDetail(status, t),
    estimatePreparationProgress(status),
  ]).toEqual(lines);
});

// The second and third rows differ only in the missing in_flight flag, which is enough to turn a
// finished epoch into pending work. The two COMPLETE rows show that local readiness is needed as
// well.
it.each<[EventMaintenanceStatus, string | null]>([
  [{ status: 'running' }, null],
  [{ maintenance_phase: 'EPOCH_CONFIRMED', status: 'idle', in_flight: false }, null],
  [{ maintenance_phase: 'EPOCH_CONFIRMED', status: 'idle' }, 'pending'],
  [{ maintenance_request_id: 'M', error: 'x' }, 'retrying'],
  [{ maintenance_request_id: 'M', error: 'x', retryable: false }, 'blocked'],
  [{ maintenance_phase: 'COMPLETE', cloud_completed: true }, 'local'],
  [{ maintenance_phase: 'COMPLETE', cloud_completed: true, model_ready: true }, 'complete'],
  [{ maintenance_phase: 'ACCEPTED' }, 'accepted'],
])('classifies the status %j as %s', (status, kind) => expect(classifyMaintenancePhase(status)).toBe(kind));

it('shows maintenance notices in English if the page’s language has no translation', () => {
  const titleIn = (language: string) =>
    describeMaintenanceNotice({ maintenance_phase: 'ACCEPTED' }, language)?.title;
  // These cover a region after a hyphen, mixed case with an underscore, and a language without
  // texts.
  expect(['es-AR', 'PT_br', 'fr'].map(titleIn)).toEqual([
    'Solicitud aceptada en cloud',
    'Solicitação aceita na nuvem',
    'Cloud request accepted',
  ]);
});
