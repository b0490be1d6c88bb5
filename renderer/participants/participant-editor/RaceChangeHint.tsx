import WarningIcon from '@mui/icons-material/WarningAmberRounded';
import { IconButton, Tooltip, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { useEventRaces } from '../../domain/stores/useEventData';
import { assessPassingsCompatibility } from '../swap/passingsCompatibility';
import { findRaceByToken } from '../swap/swapModel';
import type { ParticipantEditorData } from './useParticipantEditor';

/** Warns that the participant may lose passings in the newly selected race. */
export function RaceChangeHint({ editor }: { editor: ParticipantEditorData }) {
  const { t } = useTranslation();
  const { event_token, record, participantPassings, form } = editor;
  const { races } = useEventRaces(event_token);
  const chosen = form.form.race?.code;
  const isChange = Boolean(chosen && record?.race_token && chosen !== record.race_token);
  if (!isChange || participantPassings.length === 0) return null;

  const { compatible_count, incompatible_count } = assessPassingsCompatibility(
    participantPassings,
    findRaceByToken(races, chosen),
  );
  return (
    <Tooltip
      title={
        <>
          <Typography variant="body2" sx={{ fontWeight: 700 }}>
            {t('Race change warning')}
          </Typography>
          <Typography variant="body2">
            {t(
              'This participant already has passings in the current race. Saving this race change may produce non-rankable/lost passings if race checkpoints are not compatible.',
            )}
          </Typography>
          <Typography variant="body2">
            {`${t('Projected')}: ${compatible_count} ${t('compatible', { count: compatible_count })} / ${incompatible_count} ${t('incompatible', { count: incompatible_count })}`}
          </Typography>
        </>
      }
    >
      <IconButton color="warning" aria-label={t('Race change warning')}>
        <WarningIcon />
      </IconButton>
    </Tooltip>
  );
}
