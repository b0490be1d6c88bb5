/*
 * Chooses the title and the detail line of a preparation notice. Titles come from ordered rule
 * lists, one each for ready, failed and running work, while details of work that has not failed
 * come mostly from tables keyed by stage. The functions choose translation keys and pass them to
 * the given translate function, adding formatted counts where the report has them. Stages without
 * an entry get a general text, so a new stage still yields a notice.
 */
import { pageLocale } from '../../../domain/formats/pageLocale';
import type { EventMaintenanceStatus } from '../eventDataPreparation';
import { counterOf, isCloneStatus, isRecalculation } from './maintenanceStatus';
import { readyRaces } from './preparationProgress';

type Translate = (key: string) => string;
type Condition = (status: EventMaintenanceStatus) => boolean;
/** The first rule whose condition is true determines the text. */
type Rules = [Condition, string][];

const always: Condition = () => true;
/**
 * Looks at the stage alone, so unlike actionAt it also matches reports whose reason is not a
 * recalculation.
 */
const at =
  (...stages: string[]): Condition =>
  ({ stage = '' }) =>
    stages.includes(stage);
/**
 * Needs the reason, the exact stage and, if given, a further condition.
 */
const actionAt =
  (stage: string, condition = always): Condition =>
  (status) =>
    isRecalculation(status) && status.stage === stage && condition(status);
const cleanupOf = (scope: string) =>
  actionAt('action_reset_cleanup_complete', (status) => status.cleanup_scope === scope);
/**
 * The operator can already go on working while the purge still runs, so the title says ready
 * although the status is running.
 */
const usableAt = (stage: string) => actionAt(stage, (status) => status.operator_ready === true);

/**
 * Order matters. Clones come first because they can also carry the reason of a recalculation, and
 * the two cleanup scopes must precede the general cleanup rule, which would otherwise match them.
 * The last rule matches everything.
 */
const READY_TITLES: Rules = [
  [isCloneStatus, 'Event clone ready'],
  [at('action_rewind_dispatch_complete'), 'Passing rewind queued'],
  [cleanupOf('checkpoint-reset'), 'Checkpoint reset complete'],
  [cleanupOf('device-purge'), 'Device purge complete'],
  [actionAt('action_reset_cleanup_complete'), 'Cleanup complete'],
  [actionAt('action_reprocess_queued'), 'Passing reprocess queued'],
  [actionAt('action_no_update'), 'Race data unchanged'],
  [isRecalculation, 'Race data updated'],
  [always, 'Event data ready'],
];

const FAILED_TITLES: Rules = [
  [isCloneStatus, 'Event clone needs attention'],
  [actionAt('action_reset_cleanup_failed'), 'Cleanup needs attention'],
  [at('action_rewind_failed'), 'Passing rewind needs attention'],
  [isRecalculation, 'Race data update needs attention'],
  [always, 'Event data preparation needs attention'],
];

/**
 * The three purge rules must stand before isRecalculation, which holds for them too and would give
 * 'Updating race data'.
 */
const RUNNING_TITLES: Rules = [
  [usableAt('action_purging_device_passings'), 'Device purge ready'],
  [usableAt('action_purging_checkpoint_passings'), 'Checkpoint reset ready'],
  [usableAt('action_purging_reset_passings'), 'Reset ready'],
  [isCloneStatus, 'Cloning event'],
  [at('action_rewind_queued', 'action_rewinding_device'), 'Rewinding passings'],
  [isRecalculation, 'Updating race data'],
  [always, 'Preparing event data'],
];

const FAILED_DETAILS: Rules = [
  [isCloneStatus, 'The event clone could not be completed'],
  [at('action_reset_cleanup_failed'), 'Race is ready, but old passings cleanup needs attention'],
  [always, 'Panels will continue loading on demand'],
];

/**
 * The assertion relies on each list ending with the rule always. Without it, an unmatched status
 * would throw here.
 */
const firstMatch = (rules: Rules, status: EventMaintenanceStatus) =>
  rules.find(([holds]) => holds(status))![1];

export function preparationTitle(status: EventMaintenanceStatus, t: Translate): string {
  if (status.status === 'ready') return t(firstMatch(READY_TITLES, status));
  // A status that is neither ready nor failed, even a missing one, gets a running title.
  return t(firstMatch(status.status === 'failed' ? FAILED_TITLES : RUNNING_TITLES, status));
}

/**
 * A string is a key that preparationDetail translates. A function returns finished text and has to
 * translate its own parts.
 */
type Detail = string | ((status: EventMaintenanceStatus, t: Translate) => string);
type Details = Partial<Record<string, Detail>>;

/**
 * Formats for the page's locale, with missing values shown as 0.
 */
const count = (value: unknown) => counterOf(value).toLocaleString(pageLocale());

const withRows =
  (phrase: string): Detail =>
  (status, t) => {
    // An unknown total is left out: 25 of 100 gives '25/100 rows', and 12 without a total gives
    // '12 rows'.
    const total = counterOf(status.total_passing_rows) > 0 ? `/${count(status.total_passing_rows)}` : '';
    return `${t(phrase)} · ${count(status.processed_passing_rows)}${total} ${t('rows')}`;
  };

const withPages =
  (phrase: string): Detail =>
  (status, t) => {
    const pages = counterOf(status.processed_pages);
    // Without pages the rows are left out as well, even if some have been counted.
    if (pages <= 0) return t(phrase);
    return `${t(phrase)} · ${count(status.processed_passing_rows)} ${t('rows')} · ${pages} ${t('pages')}`;
  };

/**
 * Uses the capped count from readyRaces, so 3 ready races of 2 read '2/2', in line with the
 * estimated progress.
 */
const races: Detail = (status, t) => {
  const total = counterOf(status.race_count);
  return t('Preparing race dashboards') + (total > 0 ? ` ${readyRaces(status)}/${total}` : '');
};

/**
 * Until the number of participants is known, a general phrase replaces the counter, which would
 * otherwise read 0/0.
 */
const copiedParticipants: Detail = ({ processed_participants, participants_count }, t) =>
  counterOf(participants_count) > 0
    ? `${t('Copying participants')} · ${count(processed_participants)}/${count(participants_count)}`
    : t('Preparing cloned event');

const READY_ACTION_DETAILS: Details = {
  action_rewind_dispatch_complete: 'Rows will refresh as rewind processing finishes',
  action_reset_cleanup_complete: withRows('Old passings cleanup complete'),
  action_reprocess_queued: 'Rows will refresh as reprocessing finishes',
  action_no_update: 'No recalculation was applied',
};

/**
 * action_recalculating has no entry here, so it takes the default with rows and pages from
 * detailOfAction.
 */
const RUNNING_ACTION_DETAILS: Details = {
  action_applying_changes: 'Applying passing status change',
  action_deleting_passings: 'Deleting selected passings',
  action_reprocessing_passings: 'Preparing passing reprocess',
  action_adding_manual_passing: 'Adding manual passing',
  action_changing_participant_race: 'Changing participant race',
  action_deleting_participant: 'Deleting participant',
  action_resetting_event: 'Resetting event data',
  action_resetting_race: 'Resetting race data',
  action_resetting_checkpoint: 'Resetting checkpoint data',
  action_resetting_device: 'Preparing device purge',
  action_device_purge_queued: 'Preparing device purge',
  action_rewind_queued: 'Preparing device rewind',
  action_rewinding_device: withRows('Dispatching rewind passings'),
  action_purging_reset_passings: withRows('Cleaning up old passings in the background'),
  action_purging_checkpoint_passings: withRows('Cleaning up checkpoint passings in the background'),
  action_purging_device_passings: withRows('Cleaning up device passings in the background'),
  action_reset_failed: 'Reset needs attention',
  action_updating_participant_status: 'Updating participant status',
  action_resetting_participant_status: 'Resetting participant status',
  action_restoring_participant_status: 'Restoring participant status',
  action_swapping_participants: 'Swapping participant data',
  action_saving_snapshots: 'Saving recalculated race snapshots',
  action_rebuilding_live_timing_models: races,
};

const BACKGROUND_DETAILS: Details = {
  loading_snapshots: 'Loading event snapshots',
  waiting_for_sync: 'Waiting for local sync to settle',
  processing_passings: withPages('Processing race passings'),
  building_summary: 'Building checkpoint and event summaries',
  finalizing: 'Finalizing event data',
  warming_actions: (status, t) =>
    `${t('Preparing live action cache')} · ${count(status.action_cache_participants)} ${t('participants')}`,
};

export function preparationDetail(status: EventMaintenanceStatus, t: Translate): string {
  // An error message from the report is shown as it is, without translation. A missing or empty
  // one falls back to the rules.
  if (status.status === 'failed') return status.error || t(firstMatch(FAILED_DETAILS, status));
  const detail = isRecalculation(status) ? detailOfAction(status) : detailInBackground(status);
  return typeof detail === 'string' ? t(detail) : detail(status, t);
}

function detailOfAction(status: EventMaintenanceStatus): Detail {
  const { stage = '' } = status;
  const isReady = status.status === 'ready';
  // Clones are handled first because they share the stage action_recalculating with other actions,
  // but show races instead of rows and pages.
  if (isCloneStatus(status)) {
    if (isReady) return 'Participants and race dashboards are ready';
    return stage === 'action_recalculating' ? races : copiedParticipants;
  }
  if (isReady) return READY_ACTION_DETAILS[stage] ?? 'Rankings, segments, and dashboards are up to date';
  return RUNNING_ACTION_DETAILS[stage] ?? withPages('Recalculating rankings and segments');
}

function detailInBackground({ status, stage = '', race_count }: EventMaintenanceStatus): Detail {
  if (status === 'ready') return 'Dashboards, results, and live actions are ready';
  // Without a race count this stage falls through to the general text, as the table has no entry
  // for it.
  if (stage === 'warming_races' && counterOf(race_count) > 0) return races;
  return BACKGROUND_DETAILS[stage] ?? 'Preparing dashboards in the background';
}
