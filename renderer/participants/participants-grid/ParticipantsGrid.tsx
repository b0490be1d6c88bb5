import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { useOrphanedPassingsText } from '../../data/event/passingsCount';
import type { Race } from '../../domain/generated/records';
import type { StatusChartBucket } from '../../domain/rules/participantStatistics';
import { DataGrid } from '../../grids/DataGrid';
import { type DataGridProps } from '../../grids/dataGridProps';
import type { GridState } from '../../grids/state/gridHandle';
import { buildActiveTabsDataEntry } from '../../grids/panels/activeTabsData';
import { GridRefreshFooter } from '../../grids/panels/GridRefreshFooter';
import { useAvailableHeight } from '../../grids/panels/useAvailableHeight';
import { isAdjustmentBucket } from '../../grids/statistics/statusDistribution';
import { uiOperations } from '../../tabs/uiState';
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog';
import { useParticipantActions } from '../actions/useParticipantActions';
import { openParticipant } from '../openParticipant';
import type { ParticipantRow } from '../participantOperations';
import {
  buildParticipantsGridMenu,
  defaultColumnVisibility,
  stripServerGridState,
  toSelectionList,
} from './participantsGridModel';
import { ParticipantsGridToolbar } from './ParticipantsGridToolbar';
import { useParticipantsActions } from './useParticipantsActions';
import { useParticipantsColumns } from './useParticipantsColumns';

const PARTICIPANTS_PAGE_SIZES = [100, 250, 500];

type PagedGridProps = Pick<
  DataGridProps<ParticipantRow>,
  | 'rowCount'
  | 'readPart'
  | 'paginationModel'
  | 'onPaginationModelChange'
  | 'filterModel'
  | 'onFilterModelChange'
>;

interface ParticipantsGridProps extends PagedGridProps {
  event_token: string;
  tabId: string;
  tabValues: { selectedRows?: unknown; gridState?: unknown };
  participants: readonly ParticipantRow[];
  loadingParticipants: boolean;
  races: readonly Race[];
  /** Empty if the grid shows the whole event. */
  raceToken: string;
  raceName: string;
  statusFilter: StatusChartBucket | null;
  filterSummary: readonly string[];
}

const confirmations = {
  delete: {
    title: 'Delete selected participants?',
    description: 'This delete operation cannot be undone. Are you sure you want to proceed?',
  },
  'reset-status': {
    title: 'Reset selected participants status?',
    description:
      'This operation will reset the status of the selected participants. Are you sure you want to proceed?',
  },
};

export function ParticipantsGrid(props: ParticipantsGridProps) {
  const { event_token, tabId, tabValues, participants, loadingParticipants, raceToken, raceName } = props;
  const { statusFilter, filterSummary, races, ...paged } = props;
  const { t } = useTranslation();
  const { eventConfig } = useAppConfiguration();
  const { ref, height } = useAvailableHeight({ minHeight: 450, bottomOffset: 60 });
  const columns = useParticipantsColumns({
    eventConfig,
    races,
    showAdjustments: isAdjustmentBucket(statusFilter),
  });
  const columnVisibilityModel = defaultColumnVisibility(raceToken !== '');
  const [initialState] = useState(() =>
    stripServerGridState(tabValues.gridState as GridState | undefined, {
      columns: { columnVisibilityModel },
    }),
  );

  const keep = (key: string, value: unknown) =>
    uiOperations.setActiveTabsData(buildActiveTabsDataEntry(key, value, tabId));
  const selectedIds = useMemo(() => toSelectionList(tabValues.selectedRows), [tabValues.selectedRows]);
  const select = (tokens: string[]) => keep('selectedRows', tokens);
  const actions = useParticipantsActions({
    event_token,
    participants,
    races,
    clearSelection: () => select([]),
  });

  const { participantMenu, participantActionDialogs } = useParticipantActions({
    eventToken: event_token,
    raceToken,
  });

  const { isDeleting, isChangingStatus, pending } = actions;
  const isEmpty = participants.length === 0 && !paged.rowCount;
  const orphanedPassings = useOrphanedPassingsText(
    event_token,
    pending?.action === 'delete' ? pending.tokens : [],
  );
  const confirmation = confirmations[pending?.action ?? 'delete'];

  return (
    <div ref={ref}>
      <DataGrid
        label={t('Participants')}
        columns={columns}
        rows={participants}
        getRowId={(row) => row.participant_token ?? ''}
        height={height}
        minWidth={960}
        paginationMode="server"
        pageSizeOptions={PARTICIPANTS_PAGE_SIZES}
        rowCount={paged.rowCount}
        readPart={paged.readPart}
        paginationModel={paged.paginationModel}
        onPaginationModelChange={paged.onPaginationModelChange}
        filterModel={paged.filterModel}
        onFilterModelChange={paged.onFilterModelChange}
        loading={loadingParticipants && isEmpty}
        noRowsLabel={t('No participants to show')}
        toolbar={
          <ParticipantsGridToolbar
            event_token={event_token}
            raceName={raceName}
            filterSummary={filterSummary}
          />
        }
        footer={
          <GridRefreshFooter
            refreshActive={!isEmpty && (loadingParticipants || isDeleting || isChangingStatus)}
            refreshLabel={t('Refreshing participants')}
          />
        }
        selectedIds={selectedIds}
        onSelectionChange={select}
        onRowOpen={openParticipant}
        initialState={initialState}
        onStateChange={(state) => keep('gridState', stripServerGridState(state, {}))}
        rowMenu={({ selection, row }) =>
          buildParticipantsGridMenu({
            t,
            selection,
            row,
            dialogOptions: participantMenu(actions.participantsOf(selection)).participantDialogOptions,
            isDeleting,
            isChangingStatus,
            onDelete: () => actions.ask('delete', selection),
            onResetStatus: () => actions.ask('reset-status', selection),
            onSetStatus: (status) => void actions.setStatus(selection, status),
          })
        }
      />
      <ConfirmationDialog
        open={pending !== null}
        title={t(confirmation.title)}
        description={
          pending?.competingCount ? (
            <ResetStatusWarning
              count={pending.competingCount}
              lowersFlag={pending.lowersFlag}
              isBusy={isChangingStatus}
              onRestore={() => void actions.restorePending()}
            />
          ) : (
            t(confirmation.description) + orphanedPassings
          )
        }
        isLoading={isDeleting || isChangingStatus}
        handleAccept={() => void actions.acceptPending()}
        handleClose={actions.cancelPending}
      />
      {participantActionDialogs}
    </div>
  );
}

interface ResetStatusWarningProps {
  count: number;
  lowersFlag: boolean;
  isBusy: boolean;
  onRestore: () => void;
}

/**
 * Operators who lift a disqualification usually want the status that results from the passings, not "not started". This
 * dialog offers to restore that status.
 */
function ResetStatusWarning({ count, lowersFlag, isBusy, onRestore }: ResetStatusWarningProps) {
  const { t } = useTranslation();
  return (
    <>
      <Typography sx={{ color: 'text.secondary', mb: 2 }}>
        {t(
          'These participants have valid passings. If you set them to not started, they are removed from the results. Participants: {{count}}',
          { count },
        )}
      </Typography>
      {lowersFlag && (
        <Typography sx={{ color: 'text.secondary', mb: 2 }}>
          {t(
            'This removes the winner and the checkered flag. Restoring the status does not bring them back, so set the winner again afterwards.',
          )}
        </Typography>
      )}
      <Button variant="outlined" disabled={isBusy} onClick={onRestore}>
        {t('Restore status from passings')}
      </Button>
    </>
  );
}
