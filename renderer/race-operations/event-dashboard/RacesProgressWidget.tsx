/*
 * Shows the progress cards of an event's races, with controls above them to start races in bulk
 * and to reset the closed ones. A race counts as closed when it does not process passings. The
 * list of closed races is derived from the rows on each render and handed to the reset control,
 * which asks for confirmation before it calls resetRaces.
 */
import { useApolloClient } from '@apollo/client/react';
import RestartAlt from '@mui/icons-material/RestartAltRounded';
import Stack from '@mui/material/Stack';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useDeletedPassingsText } from '../../data/event/passingsCount';
import type { RaceProgressRow } from '../../domain/results/raceProgress';
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog';
import { showErrorToast, showSuccessToast } from '../../ui/toasts/toasts';
import { ToolbarButton } from '../../ui/ToolbarButton';
import { RaceStartControl } from '../race-control/RaceStartControl';
import { RaceProgressCard } from '../race-progress/RaceProgressCard';
import { resetRaces } from '../race-progress/resetRaces';

interface RacesProgressWidgetProps {
  races: readonly RaceProgressRow[];
  loading: boolean;
  eventToken: string;
}

/**
 * memo skips rendering while the props are the same by reference, so the caller should pass an
 * unchanged races array if nothing has changed.
 */
export const RacesProgressWidget = memo(function RacesProgressWidget({
  races,
  loading,
  eventToken,
}: RacesProgressWidgetProps) {
  const { t } = useTranslation();
  // At least one race must be open and not yet started. During loading the rows may be incomplete,
  // so starting is disabled, and the reset control below gets an empty list, which disables its
  // button.
  const canStart = !loading && races.some((race) => race.processPassings && !race.startTimestamp);
  const closedTokens = races.filter((race) => !race.processPassings).map((race) => race.raceToken);

  return (
    <Stack component="section" aria-label={t('Races')} spacing={1} sx={{ maxWidth: 600 }}>
      <Stack direction="row" spacing={1} sx={{ alignItems: 'center' }}>
        <RaceStartControl event_token={eventToken} mode="bulk-gun-time" actionEnabled={canStart} />
        <ResetClosedRaces eventToken={eventToken} raceTokens={loading ? [] : closedTokens} />
      </Stack>
      {races.length === 0 && (
        <Typography sx={{ color: 'text.secondary' }}>
          {loading ? t('Loading races progress...') : t('No race progress available')}
        </Typography>
      )}
      {races.map((row) => (
        <RaceProgressCard
          key={row.raceToken}
          row={row}
          eventToken={eventToken}
          variant="dashboard"
          collapseInfoWhenClosed
        />
      ))}
    </Stack>
  );
});

function ResetClosedRaces({ eventToken, raceTokens }: { eventToken: string; raceTokens: readonly string[] }) {
  const { t } = useTranslation();
  const client = useApolloClient();
  // A single value instead of two flags rules out a reset without an open dialog. The steps go
  // from idle to asking to resetting and back to idle.
  const [step, setStep] = useState<'idle' | 'asking' | 'resetting'>('idle');
  const isResetting = step === 'resetting';
  // While the dialog is closed, null is passed instead of the races, so the text about deleted
  // passings is requested only when it will be shown.
  const deletedPassings = useDeletedPassingsText(
    step === 'idle' ? null : { event_token: eventToken, race_tokens: [...raceTokens] },
  );

  async function reset(): Promise<void> {
    setStep('resetting');
    const { resetTokens, failures } = await resetRaces(client, eventToken, raceTokens);
    // The races can succeed and fail independently. If two are reset and one fails, both toasts
    // appear.
    if (resetTokens.length > 0) showSuccessToast('Closed races reset successfully');
    if (failures.length > 0) showErrorToast('Unable to reset closed races');
    setStep('idle');
  }

  // The span is needed because a disabled button fires no pointer events, and the tooltip would
  // not open. The dialog stays open and ignores closing while the reset runs, so its progress
  // remains visible.
  return (
    <>
      <Tooltip describeChild title={t('Reset closed races')}>
        <span>
          <ToolbarButton
            variant="outlined"
            color="error"
            aria-label={t('Reset closed races')}
            isBusy={isResetting}
            disabled={raceTokens.length === 0 || isResetting}
            onClick={() => setStep('asking')}
          >
            <RestartAlt />
          </ToolbarButton>
        </span>
      </Tooltip>
      <ConfirmationDialog
        open={step !== 'idle'}
        title={t('Reset closed races?')}
        description={
          t(
            'This will reset every race that is currently closed, clearing their passings and start state. This action cannot be undone.',
          ) + deletedPassings
        }
        isLoading={isResetting}
        handleAccept={() => void reset()}
        handleClose={() => !isResetting && setStep('idle')}
      />
    </>
  );
}
