/*
 * Lists the checkpoints of a race in a table of fixed height, with a delete button in each row.
 * The table serves two race formats: by default it shows lap numbers, and with showClosesLap it
 * shows sector numbers and the lap-closing mark instead. A click on delete only reports the id, so
 * a row disappears when the caller passes a shorter list. Rows that are mounted after the first
 * display scroll into view, which keeps a newly added checkpoint visible in a long list.
 */
import DeleteOutlined from '@mui/icons-material/DeleteOutlined';
import IconButton from '@mui/material/IconButton';
import Table from '@mui/material/Table';
import TableBody from '@mui/material/TableBody';
import TableCell from '@mui/material/TableCell';
import TableContainer from '@mui/material/TableContainer';
import TableHead from '@mui/material/TableHead';
import TableRow from '@mui/material/TableRow';
import Tooltip from '@mui/material/Tooltip';
import { useCallback, useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { CFG } from '../../domain/rules/domainConstants';
import { CHECKPOINT_TYPE_ICONS } from '../../grids/columns/checkpointTypeIcons';
import type { RaceEntry } from './raceModel';

interface RaceCheckpointsGridProps {
  /**
   * Rendered in the given order, without sorting. The ids have to be unique because they are the
   * React keys of the rows.
   */
  checkpoints: readonly RaceEntry[];
  /**
   * Receives the id of the entry, not the checkpoint token, because one checkpoint can be in the
   * list several times.
   */
  handleRemoveCheckpoint: (id: number) => void;
  /** For laps races: shows the position in the lap, and marks the checkpoint that closes the lap. */
  showClosesLap?: boolean;
}

/**
 * The assertion relies on the icon table having a FINISH key. Without it, a row that draws this
 * icon could not be rendered.
 */
const FinishIcon = CHECKPOINT_TYPE_ICONS.FINISH!;

/** In the order in which participants pass the checkpoints. */
export function RaceCheckpointsGrid({
  checkpoints,
  handleRemoveCheckpoint,
  showClosesLap = false,
}: RaceCheckpointsGridProps) {
  const { t } = useTranslation();
  // Still false when the first rows are attached, because React sets refs before it runs effects.
  // Rows that are there from the start therefore do not scroll, and later ones do.
  const isOpen = useRef(false);
  useEffect(() => {
    isOpen.current = true;
  }, []);
  // Has to keep its identity between renders: React calls a changed ref callback again for each
  // row, which would scroll the list on every render. The row is null when it is removed. The
  // scrollMarginTop of the row keeps it clear of the sticky header.
  const showNewEntry = useCallback((row: HTMLElement | null) => {
    if (isOpen.current) row?.scrollIntoView({ block: 'nearest' });
  }, []);

  return (
    <TableContainer sx={{ height: 240, border: 1, borderColor: 'divider', borderRadius: 1 }}>
      <Table size="small" stickyHeader sx={{ tableLayout: 'fixed' }}>
        <TableHead>
          <TableRow>
            {!showClosesLap && <TableCell align="center" width={80} children={t('Lap')} />}
            <TableCell width={50} />
            <TableCell>{t('Checkpoint Name')}</TableCell>
            <TableCell>{t('Type')}</TableCell>
            {showClosesLap && <TableCell align="center" width={90} children={t('Sector #')} />}
            {showClosesLap && <TableCell align="center" width={110} children={t('Closes lap')} />}
          </TableRow>
        </TableHead>
        <TableBody>
          {checkpoints.length === 0 && (
            <TableRow>
              <TableCell colSpan={showClosesLap ? 5 : 4} align="center" sx={{ py: 4, border: 0 }}>
                {t('No checkpoints assigned to the race')}
              </TableCell>
            </TableRow>
          )}
          {checkpoints.map(({ id, name, lap_id, checkpoint_type, sector_seq, closes_lap }) => {
            // Undefined if the type is missing or has no icon; the cell then omits the icon.
            const TypeIcon = CHECKPOINT_TYPE_ICONS[checkpoint_type ?? ''];
            // The finish has a reserved lap number, 9999 in the tests, so an icon is shown in its
            // place.
            return (
              <TableRow key={id} hover ref={showNewEntry} sx={{ scrollMarginTop: 40 }}>
                {!showClosesLap && (
                  <TableCell align="center">
                    {lap_id === CFG.LAP_FINISH ? <FinishIcon titleAccess={t('Finish')} /> : lap_id}
                  </TableCell>
                )}
                <TableCell>
                  <Tooltip title={t('Delete')}>
                    <IconButton
                      size="small"
                      aria-label={`${t('Delete')} ${name}`}
                      onClick={() => handleRemoveCheckpoint(id)}
                    >
                      <DeleteOutlined fontSize="small" />
                    </IconButton>
                  </Tooltip>
                </TableCell>
                <TableCell sx={{ overflow: 'hidden', textOverflow: 'ellipsis' }}>{name}</TableCell>
                <TableCell>
                  {TypeIcon && <TypeIcon fontSize="small" sx={{ mr: 0.75, verticalAlign: 'text-bottom' }} />}
                  {checkpoint_type && t(checkpoint_type)}
                </TableCell>
                {showClosesLap && <TableCell align="center">{sector_seq}</TableCell>}
                {showClosesLap && (
                  <TableCell align="center">
                    {closes_lap ? <FinishIcon titleAccess={t('Closes lap')} /> : '--'}
                  </TableCell>
                )}
              </TableRow>
            );
          })}
        </TableBody>
      </Table>
    </TableContainer>
  );
}
