/*
 * Builds the content of a podium PDF, with its title and file name, for one race and ranking
 * scope. The requested action decides which groups enter the report; the podium model turns each
 * group into ranked rows, podiums with too few rows are dropped, and the remaining rows become
 * text cells. Columns are chosen last, because the detail columns depend on which values occur in
 * the finished rows. The functions keep no state: rules, groups and selection arrive as arguments,
 * and `t` translates the visible texts.
 */
import type { TFunction } from 'i18next';
import { formatTimeTrialGap } from '../../domain/formats/gaps';
import type { PodiumGroup, PodiumRow } from '../../domain/results/podiumPlaces';
import { SCOPE_TO_LABEL } from '../../domain/results/rankingScopes';
import { isTimeTrialRace } from '../../domain/stores/raceResultsStore';
import { trimmedText } from '../../grids/columns/cellParts';
import {
  bestLapOf,
  bestLapText,
  gapOf,
  intervalOf,
  lapsProgressText,
  type RaceGap,
} from '../../grids/columns/lapsRaceTexts';
import type { ExportHeader, ExportRow } from '../../grids/export/gridExportData';
import { createdText, type ReportContent } from '../../grids/export/openPdfReport';
import { timeText } from '../../grids/export/resultsExportFormatters';
import { keyOf, podiumOf, type PodiumRules } from './podiumsModel';

export type PodiumExportAction = 'current-podium' | 'current-scope-all' | 'current-scope-completed';

/**
 * It extends the rules so that the same object can be handed straight to `podiumOf` and the row
 * builder.
 */
interface PodiumExport extends PodiumRules {
  /** All podiums of the scope. `selected` is the podium that the operator is looking at. */
  groups: readonly PodiumGroup[];
  /**
   * Undefined when the scope has no groups, which is why `keyOf` and `podiumOf` accept a missing
   * group.
   */
  selected: PodiumGroup | undefined;
  /** Whether a participant is missing from their age group's podium because they are on a gender podium. */
  excludesWinners: boolean;
}

/**
 * Depending on `action`, the report contains the selected podium, all podiums of the scope, or all podiums without free
 * places.
 */
export function podiumReport(
  action: PodiumExportAction,
  podiums: PodiumExport,
  t: TFunction,
): ReportContent & { fileName: string } {
  const { race, scope, settings } = podiums;
  const isSingle = action === 'current-podium';
  // Counts rows after the podium rules were applied. With `top_n` 3, a podium of two rows is left
  // out of the completed export, while the other actions need just one row and so only drop empty
  // podiums.
  const minPlaces = action === 'current-scope-completed' ? settings.top_n : 1;
  // Rows are computed before filtering, since the size of a group is only known once its podium is
  // built. A single podium gets an empty section title because the report title already names it.
  const sections = (isSingle ? [podiums.selected] : podiums.groups)
    .map((group) => ({ key: keyOf(group), rows: podiumOf(group, podiums) }))
    .filter(({ rows }) => rows.length >= minPlaces)
    .map(({ key, rows }) => ({
      title: isSingle ? '' : `${t(SCOPE_TO_LABEL[scope])}: ${groupLabel(key, rows, t)}`,
      rows: rows.map((row) => toPodiumExportRow(row, podiums, t)),
    }));

  // The note makes sense just for the gender podiums, where the winners appear, and the age group
  // podiums, where they are missing. Other scopes get no subtitle, even if winners are excluded.
  const hasNote = podiums.excludesWinners && (scope === 'GENDER' || scope === 'AGE_GROUP');
  const note = t('Gender winners excluded from age group podiums');
  return {
    ...reportNames(action, podiums, t),
    subtitle: hasNote ? `${createdText()} — ** ${note} **` : undefined,
    columns: podiumPdfColumns(
      sections.flatMap(({ rows }) => rows),
      isTimeTrialRace(race),
      t,
    ),
    sections,
    keepSectionsWhole: true,
  };
}

function reportNames(
  action: PodiumExportAction,
  { race, scope, settings, selected }: PodiumExport,
  t: TFunction,
) {
  const title = `${race.name} ${t('Podiums')} — ${t(SCOPE_TO_LABEL[scope])}`;
  // For a race named 10K, scope CLUB, part `_ALL` and `top_n` 2 this gives
  // `10K_Podiums_CLUB_ALL_Top2`. The scope stays untranslated, so the name does not change with
  // the language.
  const fileName = (part: string) => `${race.name}_Podiums_${scope}${part}_Top${settings.top_n}`;
  if (action === 'current-scope-all') return { title, fileName: fileName('_ALL') };
  if (action === 'current-scope-completed')
    return { title: `${title} (${t('Filled')})`, fileName: fileName('_COMPLETED') };
  // The overall scope has a single ranking, so no group name is added. This check must come before
  // the last return, which appends the key of the selected group.
  if (scope === 'OVERALL') return { title, fileName: fileName('') };
  return { title: `${title} — ${keyOf(selected)}`, fileName: fileName(`_${keyOf(selected) || 'ALL'}`) };
}

/**
 * Joins the group key and the ranking segment, for example `Elite · by Gun`. Whichever part is
 * empty is left out together with its separator.
 */
function groupLabel(key: string, rows: readonly PodiumRow[], t: TFunction): string {
  // The first row that carries a segment name speaks for the whole group, as rows without one are
  // skipped.
  const segment = rows.map((row) => row.ranking_race_order_segment_name).find(Boolean);
  return [key, segment && t('by {{segment}}', { segment })].filter(Boolean).join(' · ');
}

function toPodiumExportRow(row: PodiumRow, { race, timekeeping }: PodiumRules, t: TFunction): ExportRow {
  // A gap can consist of time, laps or both, so gap and interval go through the same formatter
  // with the event's timekeeping.
  const distanceText = ({ millis, laps }: RaceGap) => formatTimeTrialGap(millis, laps, timekeeping);
  // The keys must match those in `podiumPdfColumns`, because a column finds its cell by this name.
  // A key missing there would never be printed.
  const figures: ExportRow = isTimeTrialRace(race)
    ? {
        export_laps: lapsProgressText(row, t),
        export_gap: distanceText(gapOf(row)),
        export_interval: distanceText(intervalOf(row)),
        export_avg_pace: trimmedText(row.tt_average_pace),
        export_best_lap: bestLapText(bestLapOf(row), t, timekeeping),
      }
    : { export_gap: row.gap_display, export_pace: trimmedText(row.pace) };
  return {
    ...figures,
    rank: String(row.rank),
    full_name: [row.name, row.lastname].map(trimmedText).filter(Boolean).join(' '),
    bib: row.bib ?? '',
    export_race_time: timeText(row.race_time_millis, timekeeping),
    age_group: trimmedText(row.age_group),
    city: trimmedText(row.city),
    country: trimmedText(row.country),
    club: trimmedText(row.club),
    team: trimmedText(row.team),
    // Empty in the overall podium. Only groups can be ranked by a different segment than the race.
    ranking_segment: row.ranking_race_order_segment_name ?? '',
  };
}

function podiumPdfColumns(rows: readonly ExportRow[], isTimeTrial: boolean, t: TFunction): ExportHeader[] {
  // Shared by both race types. Spreading it after `Laps` keeps the lap count in front of the race
  // time in time trials.
  const time = { export_race_time: t('Racetime'), export_gap: t('Gap') };
  const figures = isTimeTrial
    ? {
        export_laps: t('Laps'),
        ...time,
        export_interval: t('Interval'),
        export_avg_pace: t('Average pace'),
        export_best_lap: t('Best lap'),
      }
    : { ...time, export_pace: t('Pace') };
  // A detail column is printed if at least one row in the whole report has text for it. Missing
  // values are empty strings, which count as false here, so a report without cities has no city
  // column.
  const details = Object.entries({
    age_group: t('Age group'),
    city: t('City'),
    country: t('Country'),
    club: t('Club'),
    team: t('Team'),
    ranking_segment: t('Ranking segment'),
  }).filter(([field]) => rows.some((row) => row[field]));
  // The order of these entries is the column order in the PDF, with the optional details after the
  // fixed columns.
  const always = Object.entries({ rank: '#', full_name: t('Name'), bib: t('BIB'), ...figures });
  return [...always, ...details].map(([dataKey, header]) => ({ dataKey, header }));
}
