/*
 * Prepares the race control grid of a classical race and adds a switch that lists the last
 * arrivals first. The page of results is deferred and turned into rows and checkpoint definitions;
 * the official times found in those rows then shape the columns. The switch is kept in the values
 * of the tab and reported to the parent through a callback. The grid itself is reached through a
 * ref, so that effects can show or hide single columns.
 */
import { FormControlLabel, Switch } from '@mui/material';
import { useEffect, useMemo, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import type { Checkpoint, RaceProgressRow } from '../../domain/generated/records';
import type { GridHandle } from '../../grids/state/gridHandle';
import { useParticipantActions } from '../../participants/actions/useParticipantActions';
import { useTabValues } from '../../tabs/useTabValues';
import { buildClassicalControlRows, officialTimesOf } from './classicalControlRows';
import { RaceControlGrid } from './RaceControlGrid';
import type { RaceControlProps } from './raceControlProps';
import { useClassicalControlColumns } from './useClassicalControlColumns';
import { useDeferredPage } from './useDeferredPage';

interface ClassicalRaceControlGridProps extends RaceControlProps<RaceProgressRow> {
  eventCheckpoints: readonly Checkpoint[];
  /** Called when the grid is first shown, and whenever the operator changes the switch. */
  onShowLastArrivalsFirstChange: (isOn: boolean) => void;
}

/**
 * The last two are switched by useOfficialColumns once the rows show whether the race has such
 * values.
 */
const HIDDEN_AT_FIRST = ['participant_token', 'official_time_millis', 'pace'];

export function ClassicalRaceControlGrid(props: ClassicalRaceControlGridProps) {
  const { race, eventCheckpoints, onShowLastArrivalsFirstChange } = props;
  const { t } = useTranslation();
  const [kept, keep] = useTabValues<{ classicalRaceControlShowLastArrivalsFirst: boolean }>(props.tabId);

  // A tab that has not kept a value yet counts as off.
  const showLastArrivalsFirst = kept.classicalRaceControlShowLastArrivalsFirst === true;
  // The callback is a dependency, so the parent should pass a stable function. A new one at each
  // render would be called after each render, even if the switch has not changed.
  useEffect(
    () => onShowLastArrivalsFirstChange(showLastArrivalsFirst),
    [showLastArrivalsFirst, onShowLastArrivalsFirstChange],
  );

  const page = useDeferredPage(props.page);
  // Results and search must come from the same deferred page. With the search taken from the
  // props, rows of the former page could be ordered by the rule for the new search.
  const { results, search } = page;
  const { rows, checkpointDefinitions } = useMemo(
    () =>
      buildClassicalControlRows({
        results,
        race,
        eventCheckpoints,
        // When the operator searches for a bib, the backend lists that participant first.
        showLastArrivalsFirst: showLastArrivalsFirst && !search,
        t,
      }),
    [results, search, race, eventCheckpoints, showLastArrivalsFirst, t],
  );
  // Depends on the finished rows and serves two purposes: it decides which columns are visible,
  // and it gives the column builder the name of the official segment.
  const official = useMemo(() => officialTimesOf(rows), [rows]);
  const grid = useOfficialColumns(official);
  const columns = useClassicalControlColumns({
    checkpointDefinitions,
    officialSegment: official.segmentName,
    timekeeping: props.timekeeping,
    genderMapping: props.genderMapping,
  });
  const { participantMenu, participantActionDialogs } = useParticipantActions({
    eventToken: props.event_token,
    raceToken: props.raceToken,
    race,
    refetchRaceResults: props.refetchRaceResults,
  });

  return (
    <>
      <RaceControlGrid
        {...props}
        page={page}
        stateKey="classicalRaceControl"
        apiRef={grid}
        columns={columns}
        hiddenAtFirst={HIDDEN_AT_FIRST}
        rows={rows}
        menuOf={(participants) => participantMenu(participants).participantMenuOptions}
        controls={
          <FormControlLabel
            sx={{ ml: 0 }}
            slotProps={{ typography: { variant: 'body2' } }}
            label={t('Last arrivals first')}
            control={
              <Switch
                size="small"
                checked={showLastArrivalsFirst}
                onChange={(_, isOn) => keep({ classicalRaceControlShowLastArrivalsFirst: isOn })}
              />
            }
          />
        }
      />
      {participantActionDialogs}
    </>
  );
}

/** Shows the columns as soon as the race has official times or paces. The operator can hide the columns again. */
function useOfficialColumns({ hasOfficialTimes, hasPace }: ReturnType<typeof officialTimesOf>) {
  const grid = useRef<GridHandle>(null);
  // Runs when the flag changes, not with each new set of rows, which is why a column hidden by the
  // operator stays hidden. When the flag turns false, the column is hidden again.
  useEffect(
    () => grid.current?.setColumnVisible('official_time_millis', hasOfficialTimes),
    [hasOfficialTimes],
  );
  // Pace needs both flags: a race with paces but without official times does not show the column.
  useEffect(
    () => grid.current?.setColumnVisible('pace', hasOfficialTimes && hasPace),
    [hasOfficialTimes, hasPace],
  );
  return grid;
}
