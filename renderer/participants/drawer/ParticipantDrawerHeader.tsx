import CheckedInIcon from '@mui/icons-material/CheckCircleOutlineRounded';
import CloseIcon from '@mui/icons-material/CloseRounded';
import OpenInTabIcon from '@mui/icons-material/OpenInNewRounded';
import PersonIcon from '@mui/icons-material/PersonRounded';
import { Avatar, Box, Chip, IconButton, Tooltip, Typography } from '@mui/material';
import type { SvgIconComponent } from '@mui/icons-material';
import { useTranslation } from 'react-i18next';
import type { Participant } from '../../domain/generated/records';
import type { DrawerLayoutMode } from './participantDrawerModel';

interface ParticipantDrawerHeaderProps {
  participant: Participant | null;
  raceName: string | null | undefined;
  layoutMode: DrawerLayoutMode;
  onOpenInTab?: () => void;
  onClose: () => void;
}

/** Who is shown. */
export function ParticipantDrawerHeader(props: ParticipantDrawerHeaderProps) {
  const { participant, raceName, layoutMode, onOpenInTab, onClose } = props;
  const { t } = useTranslation();
  const { name, lastname, bib, city, country, race_check_in_status } = participant ?? {};
  const fullName = [name, lastname].filter(Boolean).join(' ');
  const isCheckedIn = race_check_in_status?.toUpperCase() === 'CHECKED_IN';
  const avatarSize = layoutMode === 'narrow' ? 54 : 62;

  return (
    <Box component="header" sx={{ display: 'flex', gap: 1.5, p: 2, pb: 1 }}>
      <Avatar
        variant="rounded"
        sx={{
          width: avatarSize,
          height: avatarSize,
          bgcolor: 'custom.containerBackground',
          color: 'text.primary',
        }}
      >
        {initialsOf(name, lastname) || <PersonIcon />}
      </Avatar>
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography variant="h6" component="h2" noWrap title={fullName} sx={{ lineHeight: 1.3 }}>
          {fullName || t('Participant')}
        </Typography>
        <Typography variant="body2" noWrap sx={{ color: 'text.secondary' }}>
          {t('Bib #{{bib}}', { bib: bib || '—' })} · {raceName || t('NO RACE')}
        </Typography>
        <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 1 }}>
          {city && (
            <Typography variant="body2" sx={{ color: 'text.secondary' }}>
              {[city, country].filter(Boolean).join(', ')}
            </Typography>
          )}
          {isCheckedIn && (
            <Chip
              size="small"
              variant="outlined"
              color="success"
              icon={<CheckedInIcon />}
              label={t('Checked in')}
            />
          )}
        </Box>
      </Box>
      <Box sx={{ whiteSpace: 'nowrap' }}>
        {onOpenInTab && (
          <HeaderButton label={t('Open in new tab')} icon={OpenInTabIcon} onClick={onOpenInTab} />
        )}
        <HeaderButton label={t('Close')} icon={CloseIcon} onClick={onClose} />
      </Box>
    </Box>
  );
}

interface HeaderButtonProps {
  label: string;
  icon: SvgIconComponent;
  onClick: () => void;
}

function HeaderButton({ label, icon: Icon, onClick }: HeaderButtonProps) {
  return (
    <Tooltip title={label}>
      <IconButton size="small" aria-label={label} onClick={onClick}>
        <Icon fontSize="small" />
      </IconButton>
    </Tooltip>
  );
}

function initialsOf(...names: (string | null | undefined)[]): string {
  return names.map((name) => name?.trim().charAt(0).toUpperCase() ?? '').join('');
}
