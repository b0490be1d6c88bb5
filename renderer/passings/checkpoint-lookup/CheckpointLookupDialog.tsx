/*
 * Renders the lookup dialog: a search field, a split list and a status list above the matching
 * participants. The filter values live in `useCheckpointLookup`, and each field reports its new
 * value through the hook's `change`, which also returns to the first page. The hook's whole return
 * value goes on to `CheckpointLookupResult`, which shows the list, the counts and the paging
 * buttons. Nothing is filtered here, so the fields and the list cannot disagree about the current
 * filter.
 */
import ManageSearchRounded from '@mui/icons-material/ManageSearchRounded';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import Divider from '@mui/material/Divider';
import MenuItem from '@mui/material/MenuItem';
import TextField from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { formatRaceSplitLabel } from '../../domain/results/checkpointProgress';
import { DraggableDialogPaper } from '../../ui/dialogs/DraggableDialogPaper';
import { unlessDoubleClick } from '../../ui/dialogs/unlessDoubleClick';
import { CheckpointLookupResult } from './CheckpointLookupResult';
import { useCheckpointLookup, type CheckpointLookupProps } from './useCheckpointLookup';

/**
 * Pairs of filter value and label. The labels are translation keys that go through `t` at render
 * time. The first pair applies no status filter. `as const` keeps the values as literal types, and
 * the status field's cast relies on this list offering only valid statuses.
 */
const STATUSES = [
  ['', 'All'],
  ['CROSSED', 'Crossed'],
  ['NOT_CROSSED', 'Pending'],
  ['PARTIAL', 'Partial'],
  ['COMPLETE', 'Complete'],
] as const;

const surface = { bgcolor: 'custom.modalBackground' };

/** Lists the participants who have crossed a checkpoint, and those who have not crossed it yet. */
export function CheckpointLookupDialog({
  onClose,
  ...props
}: CheckpointLookupProps & { onClose: () => void }) {
  const { t } = useTranslation();
  // The hook also runs while the dialog is closed. It gets `open` with the other props, so it can
  // skip the request and reset the filters by itself.
  const lookup = useCheckpointLookup(props);
  const { rows, splitId, search, status, change } = lookup;
  // The title's `id` must stay equal to `aria-labelledby`, or the dialog loses its accessible
  // name. The "All splits" choice is offered only for two or more rows, because the hook
  // preselects the split if there is just one.
  return (
    <Dialog
      open={props.open}
      onClose={unlessDoubleClick(onClose)}
      PaperComponent={DraggableDialogPaper}
      aria-labelledby="draggable-dialog-title"
      slotProps={{ paper: { sx: { width: 760, maxWidth: 'calc(100% - 64px)', ...surface } } }}
    >
      <DialogTitle
        id="draggable-dialog-title"
        sx={{ ...surface, cursor: 'move', display: 'flex', alignItems: 'center', gap: 1 }}
      >
        <ManageSearchRounded />
        {props.group?.checkpointName || t('Checkpoint lookup')}
      </DialogTitle>
      <DialogContent sx={surface}>
        <Typography sx={{ color: 'text.secondary', mb: 2 }}>
          {t('Look up crossed and pending participants for this checkpoint')}
        </Typography>
        <Box sx={{ display: 'grid', gridTemplateColumns: '2fr 2fr 1fr', gap: 1.5, pt: 0.5 }}>
          <TextField
            autoFocus
            size="small"
            label={t('Search participant')}
            placeholder={t('Bib, name, race')}
            value={search}
            onChange={(event) => change({ search: event.target.value })}
          />
          <TextField
            select
            size="small"
            label={t('Split')}
            value={splitId}
            slotProps={{ select: { displayEmpty: true }, inputLabel: { shrink: true } }}
            onChange={(event) => change({ splitId: event.target.value })}
          >
            {rows.length > 1 && <MenuItem value="">{t('All splits')}</MenuItem>}
            {rows.map((row) => (
              <MenuItem key={row.id} value={row.id}>
                {formatRaceSplitLabel(t, row)}
              </MenuItem>
            ))}
          </TextField>
          <TextField
            select
            size="small"
            label={t('Status')}
            value={status}
            onChange={(event) => change({ status: event.target.value as typeof status })}
            slotProps={{ select: { displayEmpty: true }, inputLabel: { shrink: true } }}
          >
            {STATUSES.map(([value, label]) => (
              <MenuItem key={value} value={value}>
                {t(label)}
              </MenuItem>
            ))}
          </TextField>
        </Box>
        <Divider sx={{ my: 2 }} />
        <CheckpointLookupResult lookup={lookup} onClose={onClose} />
      </DialogContent>
      <DialogActions sx={{ ...surface, px: 3, pb: 2 }}>
        <Button variant="contained" onClick={onClose}>
          {t('Close')}
        </Button>
      </DialogActions>
    </Dialog>
  );
}
