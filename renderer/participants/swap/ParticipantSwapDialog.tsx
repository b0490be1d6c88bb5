import SwapIcon from '@mui/icons-material/SwapHorizRounded';
import {
  Alert,
  Button,
  CircularProgress,
  Stack,
  TextField,
  ToggleButton,
  ToggleButtonGroup,
  Typography,
} from '@mui/material';
import type { KeyboardEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { FormDialog } from '../../ui/dialogs/FormDialog';
import type { SwapMode } from './swapModel';
import { SwapOutcome } from './SwapOutcome';
import { useParticipantSwap, type ParticipantSwapProps } from './useParticipantSwap';

interface ParticipantSwapDialogProps extends ParticipantSwapProps {
  loading?: boolean;
  onClose: () => void;
}

/** Swaps the bibs and chips, or the times, of two participants after a preview. */
export function ParticipantSwapDialog({ loading = false, onClose, ...props }: ParticipantSwapDialogProps) {
  const { t } = useTranslation();
  const swap = useParticipantSwap(props);
  const { sourceParticipant: source } = props;
  const isBusy = swap.isLookingUp || loading;

  /** Enter only looks up the bib. To swap, the operator has to click "Swap". */
  const previewOnEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter') return;
    event.preventDefault();
    if (!isBusy) void swap.preview();
  };

  return (
    <FormDialog
      open={props.open}
      icon={SwapIcon}
      title={t('Swap')}
      width="clamp(510px, 94vw, 645px)"
      onClose={onClose}
      onSubmit={() => void swap.confirm()}
      submitLabel="Swap"
      canSubmit={swap.canSwap && !loading}
      canCancel={!loading}
    >
      <Stack spacing={2}>
        <Typography sx={{ color: 'text.secondary' }}>
          {t('Choose the participant to swap with the current participant.')}
        </Typography>
        <ToggleButtonGroup
          exclusive
          size="small"
          value={swap.mode}
          onChange={(_event, mode: SwapMode | null) => mode && swap.setMode(mode)}
        >
          <ToggleButton value="BIB">{t('Bib/chip swap')}</ToggleButton>
          <ToggleButton value="TIME">{t('Time swap')}</ToggleButton>
        </ToggleButtonGroup>
        <Typography variant="body2" sx={{ color: 'text.secondary' }}>
          {swap.mode === 'BIB'
            ? t(
                "For two participants who wear each other's bib and chip. Their next readings are exchanged too.",
              )
            : t(
                "For two participants who wear only each other's chip. Only existing readings are exchanged, so wait until both have finished.",
              )}
        </Typography>
        <Stack direction="row" spacing={1.5}>
          <TextField
            autoFocus
            fullWidth
            label={t('Target bib')}
            value={swap.bib}
            onChange={(event) => swap.changeBib(event.target.value)}
            onKeyDown={previewOnEnter}
          />
          <Button
            variant="outlined"
            disabled={isBusy}
            onClick={() => void swap.preview()}
            sx={{ minWidth: 170 }}
          >
            {swap.isLookingUp ? <CircularProgress size={18} color="inherit" /> : t('Preview')}
          </Button>
        </Stack>
        {swap.message && <Alert severity="error">{t(swap.message)}</Alert>}
        {source && swap.target && <SwapOutcome source={source} target={swap.target} outcome={swap.outcome} />}
      </Stack>
    </FormDialog>
  );
}
