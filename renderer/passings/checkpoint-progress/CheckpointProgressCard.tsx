/*
 * Lists the progress of each checkpoint and owns the lookup dialog that the lines open. A line
 * passes its row id to `openLookup`. The card then finds the current row with that id and wraps it
 * in a group for the dialog. The dialog stays mounted, and closing it changes only `isOpen`.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useCallback, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { CheckpointProgressGroup, CheckpointProgressRow } from '../../domain/results/checkpointProgress';
import { CheckpointLookupDialog } from '../checkpoint-lookup/CheckpointLookupDialog';
import { CheckpointProgressLine } from './CheckpointProgressLine';

interface CheckpointProgressCardProps {
  checkpointRows?: readonly CheckpointProgressRow[];
  /** If missing, the card has no lookup button. */
  eventToken?: string | null;
  raceToken?: string | null;
  raceName?: string | null;
  loading?: boolean;
  /** In pixels, on wide screens. Longer lists scroll. */
  maxHeight?: number | null;
}

export function CheckpointProgressCard({
  checkpointRows = [],
  eventToken = null,
  raceToken = null,
  raceName = null,
  loading = false,
  maxHeight = null,
}: CheckpointProgressCardProps) {
  const { t } = useTranslation();
  // Kept when the dialog closes, so that the dialog does not become empty while it fades out.
  const [lookup, setLookup] = useState({ rowId: '', isOpen: false });
  // Only the id is stored, so the dialog follows the newest data of the row. If the row disappears
  // from the list, this is undefined and the dialog closes.
  const lookupRow = checkpointRows.find(({ id }) => id === lookup.rowId);
  // Keeps its identity, so the memoized lines need not render again when the dialog opens or
  // closes.
  const openLookup = useCallback((rowId: string) => setLookup({ rowId, isOpen: true }), []);
  const lookupGroup = useMemo(
    () => lookupRow && lookupGroupOf(lookupRow, raceToken, raceName),
    [lookupRow, raceToken, raceName],
  );

  return (
    <Box
      sx={{
        boxSizing: 'border-box',
        height: { md: maxHeight ?? undefined },
        overflow: 'auto',
        px: 2,
        py: 1,
        bgcolor: 'custom.menuBackground',
        border: 1,
        borderColor: 'divider',
        borderRadius: 3,
      }}
    >
      {checkpointRows.length === 0 ? (
        <Typography sx={{ color: 'text.secondary', py: 1 }}>
          {t(loading ? 'Loading checkpoint progress...' : 'No checkpoint progress available')}
        </Typography>
      ) : (
        <Box component="ul" sx={{ m: 0, p: 0, listStyle: 'none' }}>
          {checkpointRows.map((row) => (
            <CheckpointProgressLine
              key={row.id}
              row={row}
              loading={loading}
              onLookup={eventToken ? openLookup : undefined}
            />
          ))}
        </Box>
      )}
      <CheckpointLookupDialog
        open={lookup.isOpen && lookupRow !== undefined}
        group={lookupGroup ?? null}
        eventToken={eventToken}
        raceToken={raceToken}
        serverLookupEnabled
        loading={loading}
        onClose={() => setLookup({ ...lookup, isOpen: false })}
      />
    </Box>
  );
}

/**
 * Builds a group with a single row, which makes the dialog preselect that split. Values of the row
 * take precedence over those of the card. Without a race token it returns null, and the dialog
 * then reports that no split data is available.
 */
function lookupGroupOf(
  row: CheckpointProgressRow,
  ownRaceToken: string | null,
  ownRaceName: string | null,
): CheckpointProgressGroup | null {
  const raceToken = (row.raceToken || ownRaceToken)?.trim();
  if (!raceToken) return null;
  // With no race name on the row or the card, the token serves as the name. A name that consists
  // only of spaces becomes "Race".
  const raceName = (row.raceName || ownRaceName || raceToken).trim() || 'Race';
  // `entries` can stay empty because the backend does the search. Lines show the lookup button
  // only if the event and checkpoint tokens that this requires are present.
  return {
    checkpointToken: row.checkpointToken,
    checkpointName: row.checkpointName || '—',
    rows: [{ ...row, raceToken, raceName, entries: [] }],
  };
}
