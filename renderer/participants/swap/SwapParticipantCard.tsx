import RaceIcon from '@mui/icons-material/DirectionsRunRounded';
import FemaleIcon from '@mui/icons-material/FemaleRounded';
import MaleIcon from '@mui/icons-material/MaleRounded';
import PersonIcon from '@mui/icons-material/PersonRounded';
import { Box, Chip, Stack, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { mapGenderValue } from '../../domain/rules/genderMapping';
import type { SwapParticipant } from './swapModel';

interface SwapParticipantCardProps {
  participant: SwapParticipant;
  bib: string | null | undefined;
  chip: string | null | undefined;
  raceName: string | null | undefined;
}

export function SwapParticipantCard({ participant, bib, chip, raceName }: SwapParticipantCardProps) {
  const { t } = useTranslation();
  const name = [participant.name, participant.lastname].filter(Boolean).join(' ').trim();
  return (
    <Box sx={{ p: 1.25, border: '1px solid', borderColor: 'divider', borderRadius: 1 }}>
      <Stack direction="row" spacing={1} sx={{ alignItems: 'center', mb: 1 }}>
        <GenderChip gender={participant.gender} />
        <Typography sx={{ fontWeight: 700, minWidth: 0, overflowWrap: 'anywhere' }}>{name || '—'}</Typography>
      </Stack>
      <Stack direction="row" useFlexGap spacing={0.75} sx={{ flexWrap: 'wrap' }}>
        <Chip size="small" label={`${t('Bib')} ${bib || '—'}`} />
        <Chip size="small" label={`${t('Chip')} ${chip || '—'}`} />
        <Chip size="small" icon={<RaceIcon />} label={raceName || t('No race')} />
      </Stack>
    </Box>
  );
}

function GenderChip({ gender }: { gender: string | null | undefined }) {
  const { eventConfig } = useAppConfiguration();
  const { isMale, isFemale, mappedValue } = mapGenderValue(eventConfig?.gender_mapping, gender);
  const [Icon, color, fallback] = isMale
    ? [MaleIcon, 'genderColors.male', 'M']
    : isFemale
      ? [FemaleIcon, 'genderColors.female', 'F']
      : [PersonIcon, 'genderColors.noGender', '—'];
  return (
    <Chip
      size="small"
      variant="outlined"
      icon={<Icon />}
      label={(mappedValue || gender || fallback).toUpperCase()}
      sx={{ flexShrink: 0, color, borderColor: color, '& .MuiChip-icon': { color: 'inherit' } }}
    />
  );
}
