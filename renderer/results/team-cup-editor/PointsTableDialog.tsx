import AddIcon from '@mui/icons-material/Add';
import RemoveIcon from '@mui/icons-material/DeleteOutlined';
import { Box, Button, IconButton, TextField, Tooltip, Typography } from '@mui/material';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { TeamCupPoints } from '../../domain/generated/records';
import { DEFAULT_POINTS_TABLE } from '../../domain/rules/teamCup';
import { FormDialog } from '../../ui/dialogs/FormDialog';
import {
  MIN_POINTS_TABLE_ROWS,
  isTypablePosition,
  nextPointsRow,
  pointsTablePositionErrorText,
  toPointsTable,
  toPointsTableEditorRows,
  validateRows,
  type PointsTableEditorRow,
  type PointsTablePositionError,
} from './pointsTableModel';

/** Two ten-digit numbers with a hyphen between them. */
const MAX_POSITION_LENGTH = 21;

interface PointsTableDialogProps {
  table: readonly TeamCupPoints[] | null | undefined;
  onDone: (table: TeamCupPoints[]) => void;
  onClose: () => void;
}

/** Changes are discarded unless the operator clicks "Done". */
export function PointsTableDialog({ table, onDone, onClose }: PointsTableDialogProps) {
  const { t } = useTranslation();
  const [rows, setRows] = useState(() => toPointsTableEditorRows(table));
  const { valid, errors } = validateRows(rows);
  return (
    <FormDialog
      open
      title={t('Points table')}
      width={520}
      submitLabel="Done"
      canSubmit={valid}
      onSubmit={() => onDone(toPointsTable(rows))}
      onClose={onClose}
      footer={
        <Button onClick={() => setRows(toPointsTableEditorRows(DEFAULT_POINTS_TABLE))}>
          {t('Reset to default table')}
        </Button>
      }
    >
      <Typography variant="body2" sx={{ color: 'text.secondary', mb: 1 }}>
        {t(
          'Use a single position or a range such as 10-99. Use 0 as the end to include all remaining positions, such as 15-0.',
        )}
      </Typography>
      <PointsTableEditor rows={rows} positionErrors={errors} onChange={setRows} />
    </FormDialog>
  );
}

interface PointsTableEditorProps {
  rows: PointsTableEditorRow[];
  positionErrors: (PointsTablePositionError | null)[];
  onChange: (rows: PointsTableEditorRow[]) => void;
}

function PointsTableEditor({ rows, positionErrors, onChange }: PointsTableEditorProps) {
  const { t } = useTranslation();
  const next = nextPointsRow(rows);
  return (
    <>
      <Box sx={{ maxHeight: 360, overflowY: 'auto', mb: 1 }}>
        {rows.map((row, index) => (
          <Box key={index} sx={{ display: 'flex', alignItems: 'flex-start', gap: 1.5, pt: 1.25 }}>
            <TextField
              fullWidth
              size="small"
              label={t('Position')}
              value={row.position}
              onChange={({ target: { value } }) =>
                isTypablePosition(value) && onChange(rows.with(index, { ...row, position: value }))
              }
              error={Boolean(positionErrors[index])}
              helperText={pointsTablePositionErrorText(positionErrors[index], t)}
              slotProps={{ htmlInput: { maxLength: MAX_POSITION_LENGTH, inputMode: 'numeric' } }}
            />
            <TextField
              fullWidth
              size="small"
              type="number"
              label={t('Points')}
              value={row.points}
              onChange={({ target: { value } }) => onChange(rows.with(index, { ...row, points: value }))}
            />
            <Tooltip describeChild title={t('Remove row')}>
              <span>
                <IconButton
                  aria-label={t('Remove row')}
                  disabled={rows.length <= MIN_POINTS_TABLE_ROWS}
                  onClick={() => onChange(rows.toSpliced(index, 1))}
                >
                  <RemoveIcon fontSize="small" />
                </IconButton>
              </span>
            </Tooltip>
          </Box>
        ))}
      </Box>
      <Button
        size="small"
        startIcon={<AddIcon />}
        disabled={!next}
        onClick={() => next && onChange([...rows, next])}
      >
        {t('Add row')}
      </Button>
    </>
  );
}
