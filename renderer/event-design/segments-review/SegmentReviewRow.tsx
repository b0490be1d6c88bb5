import DeleteOutlined from '@mui/icons-material/DeleteOutlined';
import EmojiEvents from '@mui/icons-material/EmojiEvents';
import IconButton from '@mui/material/IconButton';
import MenuItem from '@mui/material/MenuItem';
import TableCell from '@mui/material/TableCell';
import TableRow from '@mui/material/TableRow';
import TextField from '@mui/material/TextField';
import Tooltip from '@mui/material/Tooltip';
import { useTranslation } from 'react-i18next';
import type { Checkpoint, RaceSegmentDraftInput } from '../../domain/generated/records';
import { isNoDistanceDiscipline, segmentEndText } from '../../domain/rules/segmentRecord';
import { getSegmentDisciplineOptions } from '../../domain/rules/sportOptions';
import {
  MAX_GENERATED_SEGMENT_DISTANCE,
  withDiscipline,
  withDistance,
  type SegmentRowProblems,
} from './segmentsReviewModel';

interface SegmentReviewRowProps {
  segment: RaceSegmentDraftInput;
  problems: SegmentRowProblems;
  checkpoints: readonly Checkpoint[];
  /** `solved` lists the fields whose errors the change removes. */
  onChange: (segment: RaceSegmentDraftInput, solved: (keyof SegmentRowProblems)[]) => void;
  onRaceOrder: () => void;
  onRemove: () => void;
}

const compactFields = { '& td': { py: 0.375 }, '& .MuiInputBase-input': { py: 0.5, fontSize: 14 } };

export function SegmentReviewRow({
  segment,
  problems,
  checkpoints,
  onChange,
  onRaceOrder,
  onRemove,
}: SegmentReviewRowProps) {
  const { t } = useTranslation();
  const name = segment.name ?? '';
  const discipline = segment.discipline || 'NONE';
  const hasNoDistance = isNoDistanceDiscipline(discipline);
  const isRaceOrder = segment.race_order_segment === true;
  const input = (label: string, maxLength?: number) => ({
    htmlInput: { 'aria-label': `${t(label)} ${name}`, maxLength },
  });

  return (
    <TableRow hover sx={compactFields}>
      <TableCell>
        <Tooltip title={t('Delete')}>
          <IconButton size="small" aria-label={`${t('Delete')} ${name}`} onClick={onRemove}>
            <DeleteOutlined fontSize="small" />
          </IconButton>
        </Tooltip>
      </TableCell>
      <TableCell align="center">
        <Tooltip title={t(isRaceOrder ? 'Race order segment' : 'Set as race order segment')}>
          <IconButton
            size="small"
            aria-label={t('Set as race order segment')}
            aria-pressed={isRaceOrder}
            onClick={onRaceOrder}
            sx={{ color: isRaceOrder ? 'custom.accent' : 'text.secondary' }}
          >
            <EmojiEvents fontSize="small" />
          </IconButton>
        </Tooltip>
      </TableCell>
      <TableCell>
        <Tooltip describeChild title={problems.name && t(problems.name)}>
          <TextField
            size="small"
            sx={{ minWidth: 170 }}
            value={name}
            error={Boolean(problems.name)}
            onChange={(event) => onChange({ ...segment, name: event.target.value }, ['name'])}
            slotProps={input('Segment name', 15)}
          />
        </Tooltip>
      </TableCell>
      <TableCell>{segmentEndText(segment.checkpoint_from, segment.lap_from, checkpoints, t)}</TableCell>
      <TableCell>{segmentEndText(segment.checkpoint_to, segment.lap_to, checkpoints, t)}</TableCell>
      <TableCell>
        <TextField
          select
          fullWidth
          size="small"
          value={discipline}
          onChange={(event) =>
            onChange(withDiscipline(segment, event.target.value), ['discipline', 'distance'])
          }
          slotProps={{ select: { SelectDisplayProps: { 'aria-label': `${t('Discipline')} ${name}` } } }}
        >
          {getSegmentDisciplineOptions(t).map((option) => (
            <MenuItem key={option.value} value={option.value}>
              {option.label}
            </MenuItem>
          ))}
        </TextField>
      </TableCell>
      <TableCell>
        <Tooltip describeChild title={problems.distance && t(problems.distance)}>
          <TextField
            size="small"
            type="number"
            sx={{ width: 120 }}
            disabled={hasNoDistance}
            value={String(hasNoDistance ? 0 : (segment.distance ?? 0))}
            error={Boolean(problems.distance)}
            onFocus={(event) => event.target.select()}
            onChange={(event) => onChange(withDistance(segment, event.target.value), ['distance'])}
            slotProps={{
              htmlInput: {
                'aria-label': `${t('Length (m)')} ${name}`,
                min: 0,
                max: MAX_GENERATED_SEGMENT_DISTANCE,
              },
            }}
          />
        </Tooltip>
      </TableCell>
    </TableRow>
  );
}
