import SportsScore from '@mui/icons-material/SportsScore';
import Table from '@mui/material/Table';
import TableBody from '@mui/material/TableBody';
import TableCell from '@mui/material/TableCell';
import TableContainer from '@mui/material/TableContainer';
import TableHead from '@mui/material/TableHead';
import TableRow from '@mui/material/TableRow';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import type { Checkpoint, RaceSegmentDraftInput } from '../../domain/generated/records';
import { FormDialog } from '../../ui/dialogs/FormDialog';
import { SegmentReviewRow } from './SegmentReviewRow';
import { generatedSegmentKey, type SegmentRows } from './segmentsReviewModel';
import { useSegmentsReview } from './useSegmentsReview';

interface SegmentsReviewDialogProps {
  open: boolean;
  proposed: SegmentRows;
  checkpoints: readonly Checkpoint[];
  saving: boolean;
  onCreate: (segments: RaceSegmentDraftInput[]) => void;
  onBack: () => void;
}

const columns = [
  'Race order',
  'Segment name',
  'From checkpoint',
  'To checkpoint',
  'Discipline',
  'Length (m)',
];

export function SegmentsReviewDialog({
  open,
  proposed,
  checkpoints,
  saving,
  onCreate,
  onBack,
}: SegmentsReviewDialogProps) {
  const { t } = useTranslation();
  const { rows, problems, replaceRow, remove, setRaceOrderSegment, submit } = useSegmentsReview(
    proposed,
    onCreate,
  );

  return (
    <FormDialog
      open={open}
      title={t('Review generated segments')}
      icon={SportsScore}
      width="min(1120px, calc(100vw - 48px))"
      onClose={onBack}
      cancelLabel="Back"
      onSubmit={submit}
      submitLabel="Create race"
      saving={saving}
    >
      <Typography sx={{ color: 'text.secondary', mb: 2 }}>
        {t(
          'Complete each segment’s discipline and length to enable pace calculations. You can also rename or remove segments. Select one segment as the race order segment. You’ll be able to add, edit, or delete segments later from the Segments menu.',
        )}
      </Typography>
      {problems.list && (
        <Typography role="alert" sx={{ color: 'error.light', mb: 1 }}>
          {t(problems.list)}
        </Typography>
      )}
      <TableContainer sx={{ height: 240, border: 1, borderColor: 'divider', borderRadius: 1 }}>
        <Table size="small" stickyHeader>
          <TableHead>
            <TableRow>
              <TableCell />
              {columns.map((column) => (
                <TableCell key={column}>{t(column)}</TableCell>
              ))}
            </TableRow>
          </TableHead>
          <TableBody>
            {rows.length === 0 && (
              <TableRow>
                <TableCell colSpan={7} align="center" sx={{ py: 4, border: 0 }}>
                  {t('No generated segments selected')}
                </TableCell>
              </TableRow>
            )}
            {rows.map((segment, index) => {
              const key = generatedSegmentKey(segment, index);
              return (
                <SegmentReviewRow
                  key={key}
                  segment={segment}
                  problems={problems.rows[key] ?? {}}
                  checkpoints={checkpoints}
                  onChange={(row, solved) => replaceRow(index, row, solved)}
                  onRaceOrder={() => setRaceOrderSegment(segment)}
                  onRemove={() => remove(segment)}
                />
              );
            })}
          </TableBody>
        </Table>
      </TableContainer>
    </FormDialog>
  );
}
