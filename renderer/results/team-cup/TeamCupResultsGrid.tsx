/*
 * Shows the ranked teams of a cup in a grid and offers three PDF exports from its toolbar. The
 * rows get ids first, and a click on a row or opening it stores that id, from which the
 * contributions dialog finds its row. The toolbar is handed to the grid as a prop and reaches the
 * grid's API through useGrid, while the detailed report is built from the rows themselves.
 */
import { Box, useTheme } from '@mui/material';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { TeamCupResultRow } from '../../domain/results/teamCupStandings';
import { teamCupPointsDisplay } from '../../domain/rules/teamCup';
import {
  teamCupPointsColumn,
  teamCupRankColumn,
  teamCupTeamColumn,
} from '../../grids/columns/teamCupColumns';
import { DataGrid } from '../../grids/DataGrid';
import { ExportButton } from '../../grids/export/ExportButton';
import { exportGridToPdf } from '../../grids/export/exportGridToPdf';
import { openPdfReport } from '../../grids/export/openPdfReport';
import { useGrid } from '../../grids/state/GridContext';
import { GridQuickFilter } from '../../grids/frame/GridQuickFilter';
import { GridToolbar } from '../../grids/frame/GridToolbar';
import { GridRefreshFooter } from '../../grids/panels/GridRefreshFooter';
import { useAvailableHeight } from '../../grids/panels/useAvailableHeight';
import { withRowIds, type CupFacts } from './teamCupModel';
import { detailedReport, reportSubtitle } from './teamCupReports';
import { TeamContributionsDialog } from './TeamDetailsDialog';

interface Standings {
  rows: readonly TeamCupResultRow[];
  cup: CupFacts;
}

/**
 * Defined outside the component so that the grid receives the same function on every render.
 */
const rowIdOf = ({ id }: TeamCupResultRow) => id;

export function TeamCupResultsGrid({
  rows: given,
  cup,
  backgroundRefreshActive,
}: Standings & { backgroundRefreshActive: boolean }) {
  const { t } = useTranslation();
  const theme = useTheme();
  const { ref, height } = useAvailableHeight({ minHeight: 450, bottomOffset: 60 });
  // Depends on the given array alone, so renders that keep the same array also keep the same row
  // objects.
  const rows = useMemo(() => withRowIds(given), [given]);
  // An id is stored instead of a row, so an open dialog shows the new figures after a refresh. If
  // the refreshed rows no longer contain the id, openRow is undefined and the dialog disappears.
  const [openId, setOpenId] = useState<string | null>(null);
  const openRow = rows.find(({ id }) => id === openId);
  // Taken apart so that the columns depend on the three values. The cup facts are a new object on
  // each render of the view, and depending on that object would rebuild the columns each time.
  const { mode, rankSource, timeAggregation } = cup.scoring;
  const columns = useMemo(() => {
    const options = { t, theme };
    return [
      teamCupRankColumn(options),
      teamCupTeamColumn(options),
      teamCupPointsColumn(options, { mode, rankSource, timeAggregation }),
    ];
  }, [t, theme, mode, rankSource, timeAggregation]);

  return (
    <Box ref={ref}>
      <DataGrid
        label={t('Team cup results')}
        columns={columns}
        rows={rows}
        getRowId={rowIdOf}
        height={height}
        minWidth={960}
        columnMenu={false}
        reorderableColumns={false}
        noRowsLabel={t('No classified teams to show')}
        toolbar={<TeamCupResultsToolbar rows={rows} cup={cup} />}
        footer={
          <GridRefreshFooter refreshActive={backgroundRefreshActive} refreshLabel={t('Refreshing results')} />
        }
        onRowClick={({ id }) => setOpenId(id)}
        onRowOpen={({ id }) => setOpenId(id)}
      />
      {openRow && (
        <TeamContributionsDialog row={openRow} scoring={cup.scoring} onClose={() => setOpenId(null)} />
      )}
    </Box>
  );
}

function TeamCupResultsToolbar({ rows, cup }: Standings) {
  const { t } = useTranslation();
  const theme = useTheme();
  const { apiRef } = useGrid();
  // A cup named Clubs gives TeamCup_Clubs here, and TeamCup_Clubs_detailed for the detailed
  // report.
  const fileName = `TeamCup_${cup.name}`;

  // Exports through the grid's API, with points written by the same formatter that the
  // contributions dialog uses for its totals.
  const exportGrid = (mode: 'open' | 'print') =>
    void exportGridToPdf({
      apiRef,
      mode,
      title: cup.name,
      subtitle: reportSubtitle(cup),
      fileName,
      fieldFormatters: { points: (points) => teamCupPointsDisplay(points, cup.scoring) },
    });
  // Receives all rows and not the grid's API, so text typed into the quick filter does not shorten
  // this report.
  const exportDetails = () =>
    void openPdfReport(() => detailedReport(rows, cup, theme, t), { fileName: `${fileName}_detailed` });

  return (
    <GridToolbar>
      <ExportButton
        entries={[
          { label: t('Download_as_PDF'), run: () => exportGrid('open') },
          { label: t('Print (PDF)'), run: () => exportGrid('print') },
          { label: t('Download detailed PDF'), run: exportDetails },
        ]}
      />
      <Box sx={{ flex: 1 }} />
      <GridQuickFilter debounceMs={400} />
    </GridToolbar>
  );
}
