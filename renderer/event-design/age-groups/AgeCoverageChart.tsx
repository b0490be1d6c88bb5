/*
 * Draws how age groups cover the range of ages or birth dates, with one bar per gender split into
 * gap, overlap and covered slices. The chart analyzes the groups once for all races and, when a
 * race applies, once more for that race. The result feeds the legend, the warnings and the bars,
 * and each slice explains itself in a tooltip. Slices use half-open ranges, which the formatting
 * helpers turn into inclusive text. In date-based mode the same fields hold day numbers instead of
 * ages.
 */
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import MenuItem from '@mui/material/MenuItem';
import Select from '@mui/material/Select';
import { alpha, useTheme, type Theme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { Fragment, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DAY } from '../../domain/formats/calendar';
import { formatWallClock } from '../../domain/formats/wallClock';
import type { AgeGroup, Race } from '../../domain/generated/records';
import {
  analyzeAgeCoverage,
  COVERAGE_GENDERS,
  type AgeCoverage,
  type CoverageEntry,
  type CoverageSlice,
} from '../../domain/rules/ageCoverage';
import type { ReferenceDates } from '../../domain/rules/ageGroupRules';
import { genderBucketColor, genderBucketLabel } from '../../grids/statistics/demographics';
import { AGE_REFERENCE_OPTIONS, formatDay } from './ageGroupsModel';

/**
 * Select value for no particular race. It must not equal a race_token, because the race lookup
 * relies on finding no match for it.
 */
const ALL_RACES = '__ALL_RACES__';
/**
 * Positions of the axis labels as shares of the whole range.
 */
const TICKS = [0, 0.25, 0.5, 0.75, 1];
const STATUS_LABELS = { gap: 'coverage.gap', overlap: 'Overlap', covered: 'Covered' };

/**
 * Date-based values count days, so they are multiplied by DAY before formatting; ages are printed
 * as they are.
 */
const axisText = (value: number, dateBased: boolean) =>
  dateBased ? formatDay(formatWallClock(value * DAY)) : String(value);

function formatCoverageRange(
  { startAge, endExclusive }: Pick<CoverageSlice, 'startAge' | 'endExclusive'>,
  dateBased: boolean,
): string {
  // The end is exclusive, so one is subtracted: 10 to 13 reads "10 - 12", and 10 to 11 reads just
  // "10". Date ranges keep both ends, even for a single day.
  const [first, last] = [startAge, endExclusive - 1].map((value) => axisText(value, dateBased));
  if (dateBased) return `${first} – ${last}`;
  return first === last ? `${first}` : `${first} - ${last}`;
}

/**
 * Shared by the legend and the slices, so that both show a gap in the same color.
 */
const gapColor = ({ palette }: Theme) => alpha(palette.text.secondary, 0.72);

/**
 * Returns a resolved color rather than a palette path, because the bars put it into a plain style
 * attribute, where a path such as 'warning.main' means nothing.
 */
function coverageSliceColor({ status, genderKey }: CoverageSlice, theme: Theme): string {
  if (status === 'covered') return genderBucketColor(theme, genderKey);
  return status === 'overlap' ? theme.palette.warning.main : gapColor(theme);
}

interface AgeCoverageChartProps {
  ageGroups: readonly AgeGroup[];
  races: readonly Race[];
  dates: ReferenceDates;
}

/** One bar for each gender. Highlights ages that no age group covers, and ages that several age groups cover. */
export function AgeCoverageChart({ ageGroups, races, dates }: AgeCoverageChartProps) {
  const { t } = useTranslation();
  const theme = useTheme();
  const [chosen, setChosen] = useState(ALL_RACES);
  const overallCoverage = analyzeAgeCoverage(ageGroups, dates);
  // Hides the whole card when there is nothing to analyze. The hooks must stay above this return,
  // so that their order is the same in each render.
  if (!overallCoverage) return null;

  // A race choice is offered only if there are several races and at least one group is limited to
  // some of them. Otherwise the choice could not change the picture.
  const hasChoice = races.length > 1 && ageGroups.some((group) => group.races?.length);
  // A single race is used without asking. With several, the result is undefined for all races, for
  // a chosen race that has left the list, and whenever no choice is offered.
  const race =
    races.length === 1 ? races[0] : races.find(({ race_token }) => hasChoice && race_token === chosen);
  // Can be null for one race even though the overall analysis succeeded.
  const coverage = race ? analyzeAgeCoverage(ageGroups, dates, race.race_token) : overallCoverage;
  // Keeps the heading and legend filled when the chosen race has no coverage. The warnings and
  // bars read coverage directly, so in that case a message replaces the bars and no warning
  // appears.
  const shownCoverage = coverage ?? overallCoverage;
  // Each conflict names the two neighboring groups, lower one first, as in "U12 → U14".
  const conflicts =
    coverage?.referenceConflicts.map((each) => `${each.lowerGroupCode} → ${each.upperGroupCode}`) ?? [];

  return (
    <Card
      variant="outlined"
      sx={{
        flex: 1,
        minWidth: { xs: 360, lg: 460 },
        maxWidth: 980,
        bgcolor: 'custom.drawerBackground',
        p: 1.5,
      }}
    >
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', columnGap: 2, minHeight: 32 }}>
        <Typography variant="subtitle2">
          {shownCoverage.dateBased ? t('Birth date coverage') : t('Age coverage')}
        </Typography>
        {shownCoverage.hasGap && <CoverageLegendDot color={gapColor(theme)} label={t('coverage.gap')} />}
        {shownCoverage.hasOverlap && <CoverageLegendDot color="warning.main" label={t('Overlap')} />}
        {shownCoverage.mixedReferenceTransitions > 0 && (
          <CoverageLegendDot color="info.main" label={t('Mixed entry dates')} />
        )}
        {shownCoverage.referenceConflicts.length > 0 && (
          <CoverageLegendDot color="error.main" label={t('Entry reference conflict')} />
        )}
        {hasChoice && (
          <Select
            size="small"
            variant="standard"
            value={race?.race_token ?? ALL_RACES}
            inputProps={{ 'aria-label': t('Race') }}
            onChange={({ target }) => setChosen(target.value)}
            sx={{ ml: 'auto' }}
          >
            <MenuItem value={ALL_RACES}>{t('All races')}</MenuItem>
            {races.map(({ race_token, name }) => (
              <MenuItem key={race_token} value={race_token ?? ''}>
                {name}
              </MenuItem>
            ))}
          </Select>
        )}
      </Box>
      {conflicts.length > 0 && (
        <Typography variant="caption" component="p" sx={{ color: 'error.light' }}>
          {t('Entry dates create an ambiguous transition. Review the age-group references before applying.')}{' '}
          {conflicts.join(', ')}
        </Typography>
      )}
      {(coverage?.hasGap || coverage?.hasOverlap) && (
        <Typography variant="caption" component="p" sx={{ color: 'warning.main' }}>
          {t(
            'Age coverage contains gaps or overlaps. Participants may remain unassigned or have multiple matches.',
          )}
        </Typography>
      )}
      {coverage ? (
        <CoverageBars coverage={coverage} />
      ) : (
        <Typography variant="body2" sx={{ py: 4, textAlign: 'center', color: 'text.secondary' }}>
          {t('No age-group coverage for this race')}
        </Typography>
      )}
    </Card>
  );
}

/**
 * Accepts a palette path or a plain color, since bgcolor resolves both.
 */
function CoverageLegendDot({ color, label }: { color: string; label: string }) {
  return (
    <Typography variant="caption" sx={{ display: 'flex', alignItems: 'center', gap: 0.5 }}>
      <Box component="span" sx={{ width: 8, height: 8, borderRadius: '50%', bgcolor: color }} />
      {label}
    </Typography>
  );
}

/**
 * Lays out one row per gender in a grid of two columns, with the axis labels under the bars. A
 * slice grows by its length, so 10 to 13 gets three times the width of 13 to 14. The start of a
 * slice serves as its key, so slices of one gender must not share a start.
 */
function CoverageBars({ coverage: { slices, breakpoints, dateBased } }: { coverage: AgeCoverage }) {
  const { t } = useTranslation();
  const theme = useTheme();
  // The first and last breakpoints bound the axis. From 6 to 18 the labels are 6, 9, 12, 15 and
  // 18. Shares that fall between whole values are rounded, because a label stands for a whole age
  // or day. Without breakpoints both ends are 0.
  const [first = 0, end = 0] = [breakpoints[0], breakpoints.at(-1)];
  return (
    <Box sx={{ display: 'grid', gridTemplateColumns: 'auto 1fr', alignItems: 'center', gap: 1, mt: 1 }}>
      {COVERAGE_GENDERS.map((gender) => (
        <Fragment key={gender}>
          <Typography variant="caption">{genderBucketLabel(t, gender)}</Typography>
          <Box sx={{ display: 'flex', gap: '1px', height: 30, borderRadius: 1, overflow: 'hidden' }}>
            {slices
              .filter(({ genderKey }) => genderKey === gender)
              .map((slice) => (
                <Tooltip
                  key={slice.startAge}
                  describeChild
                  title={<AgeCoverageTooltip slice={slice} dateBased={dateBased} />}
                >
                  <div
                    role="img"
                    aria-label={`${t(STATUS_LABELS[slice.status])}: ${formatCoverageRange(slice, dateBased)}`}
                    // Makes even a gap of one day visible.
                    style={{
                      flex: slice.endExclusive - slice.startAge,
                      minWidth: 3,
                      background: coverageSliceColor(slice, theme),
                    }}
                  />
                </Tooltip>
              ))}
          </Box>
        </Fragment>
      ))}
      <Box sx={{ gridColumn: 2, display: 'flex', justifyContent: 'space-between', color: 'text.secondary' }}>
        {TICKS.map((share) => (
          <Typography key={share} variant="caption">
            {axisText(Math.round(first + share * (end - first)), dateBased)}
          </Typography>
        ))}
      </Box>
    </Box>
  );
}

/**
 * Shows the status and range of the slice, followed by the groups that cover it. A slice without
 * groups gets no group heading, and an overlap names its groups as conflicting.
 */
function AgeCoverageTooltip({ slice, dateBased }: { slice: CoverageSlice; dateBased: boolean }) {
  const { t } = useTranslation();
  const theme = useTheme();
  return (
    <>
      <b>{genderBucketLabel(t, slice.genderKey)}</b>
      <CoverageLegendDot color={coverageSliceColor(slice, theme)} label={t(STATUS_LABELS[slice.status])} />
      <div>{`${dateBased ? t('Birth date') : t('Age')}: ${formatCoverageRange(slice, dateBased)}`}</div>
      {slice.groups.length > 0 && (
        <Box sx={{ mt: 1, fontWeight: 700 }}>
          {slice.status === 'overlap' ? t('Conflicting groups') : t('Group')}
        </Box>
      )}
      {slice.groups.map((entry, index) => (
        <EntryLines key={index} entry={entry} dateBased={dateBased} />
      ))}
    </>
  );
}

function EntryLines({ entry, dateBased }: { entry: CoverageEntry; dateBased: boolean }) {
  const { t } = useTranslation();
  const { code, label, minAge, maxAge, ageReference, referenceDate, entryDobCutoff } = entry;
  // Relies on each ageReference having an option in AGE_REFERENCE_OPTIONS. A new reference needs
  // its option there first, or the lookup of the label throws.
  const reference = t(AGE_REFERENCE_OPTIONS.find(({ value }) => value === ageReference)!.label);
  return (
    <Box sx={{ mb: 0.5 }}>
      <div>{`${code || label || '—'} · ${formatCoverageRange({ startAge: minAge, endExclusive: maxAge + 1 }, false)}`}</div>
      {dateBased && <div>{`${t('Birth date')}: ${formatCoverageRange(entry, true)}`}</div>}
      {!dateBased && referenceDate && (
        <div>{`${t('Entry threshold')}: ${minAge} · ${reference} ${formatDay(referenceDate)}`}</div>
      )}
      {!dateBased && entryDobCutoff && (
        <div>{t('Eligible DOB on or before {{date}}', { date: formatDay(entryDobCutoff) })}</div>
      )}
    </Box>
  );
}
