import PersonIcon from '@mui/icons-material/PersonRounded';
import { Avatar, Box, Chip, CircularProgress, Stack, Tooltip, Typography } from '@mui/material';
import { alpha, useTheme } from '@mui/material/styles';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { formatDateValue } from '../../domain/formats/dates';
import type { Participant } from '../../domain/generated/records';
import { useEventGroups } from '../../domain/stores/useEventData';
import { participantStatusColor, passingStatusColor } from '../../grids/columns/cellParts';
import { getParticipantGenderColor } from '../../grids/columns/colors';
import { COUNTRY_FLAG_IMAGES } from '../../grids/columns/countryFlags';
import { GroupTimingChips } from '../detail-sections/GroupTimingChips';
import type { ParticipantForm } from '../participant-record/participantForm';
import { penaltyLabel } from '../participant-record/penalty';
import type { ParticipantChanges } from '../participant-record/useParticipantChanges';
import { initialsOf, isCheckedIn, useParticipantPhoto } from '../participant-record/useParticipantPhoto';

interface ParticipantIdentityProps {
  event_token: string;
  participant: Participant;
  form: ParticipantForm;
  applied: ParticipantChanges['applied'];
}

export function ParticipantIdentity({ event_token, participant, form, applied }: ParticipantIdentityProps) {
  const { t } = useTranslation();
  const theme = useTheme();
  const { eventConfig } = useAppConfiguration();
  const { groups } = useEventGroups(event_token);
  const genderColor = getParticipantGenderColor(
    eventConfig?.gender_mapping,
    form,
    theme,
    theme.palette.genderColors.male,
  );
  const status = participant.race_token ? (applied.status ?? '') : 'NO_RACE';
  const statusColor = participant.race_token
    ? participantStatusColor(status, theme)
    : passingStatusColor(status, theme);
  const seconds = applied.penalty_or_reward_time_seconds || 0;
  const checkedInAt = formatDateValue(participant.race_checked_in_at, 'DD.MM.YYYY H:mm:ss') ?? '';

  return (
    <Box sx={{ display: 'flex', gap: 2, flex: 1, minWidth: 0 }}>
      <Photo event_token={event_token} participant={participant} form={form} color={genderColor} />
      <Stack spacing={1} sx={{ minWidth: 0 }}>
        <Box sx={row}>
          <Typography variant="h5" component="h1" sx={{ fontWeight: 700, overflowWrap: 'anywhere' }}>
            {`${form.name} ${form.lastname}`.trim() || t('Participant')}
          </Typography>
          {status && (
            <Chip
              size="small"
              variant="outlined"
              label={t(status)}
              sx={{ borderColor: statusColor, bgcolor: alpha(statusColor, 0.2), fontWeight: 700 }}
            />
          )}
          {seconds !== 0 && (
            <Tooltip title={applied.penalty_or_reward_reason || t('Penalty & Bonus')}>
              <Chip
                size="small"
                color={seconds > 0 ? 'error' : 'success'}
                label={penaltyLabel(seconds, '')}
              />
            </Tooltip>
          )}
        </Box>
        <Box sx={row}>
          <Chip
            size="small"
            variant="outlined"
            label={t('Bib #{{bib}}', { bib: form.bib || '-' })}
            sx={{ color: genderColor, borderColor: genderColor }}
          />
          <Chip
            size="small"
            variant="outlined"
            label={form.race?.label || t('NO RACE')}
            sx={{ maxWidth: 280 }}
          />
          {isCheckedIn(participant) && (
            <Tooltip title={checkedInAt}>
              <Chip size="small" variant="outlined" color="success" label={t('Checked in')} />
            </Tooltip>
          )}
        </Box>
        <GroupTimingChips groups={form.groups} primary={form.group} definitions={groups} />
        {(form.country || form.city) && (
          <Box sx={row}>
            {form.country && (
              <img
                width={32}
                src={COUNTRY_FLAG_IMAGES[form.country.code.toLowerCase()]}
                alt={form.country.label}
              />
            )}
            <Typography sx={{ color: 'text.secondary' }}>{form.city}</Typography>
          </Box>
        )}
      </Stack>
    </Box>
  );
}

const row = { display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 1 };

interface PhotoProps extends Omit<ParticipantIdentityProps, 'applied'> {
  color: string;
}

function Photo({ event_token, participant, form, color }: PhotoProps) {
  const { t } = useTranslation();
  const { photoUrl, loadingPhoto } = useParticipantPhoto(event_token, participant);
  return (
    <Tooltip title={t('Participant photo')}>
      <Avatar
        variant="rounded"
        src={photoUrl ?? undefined}
        alt=""
        sx={{
          width: 92,
          height: 108,
          border: 2,
          borderColor: color,
          bgcolor: 'custom.containerBackground',
          color: 'text.primary',
        }}
      >
        {loadingPhoto ? (
          <CircularProgress size={24} color="inherit" />
        ) : (
          <Stack sx={{ alignItems: 'center' }}>
            <PersonIcon fontSize="large" />
            <Typography sx={{ fontWeight: 700 }}>{initialsOf(form.name, form.lastname) || '—'}</Typography>
          </Stack>
        )}
      </Avatar>
    </Tooltip>
  );
}
