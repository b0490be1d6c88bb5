import type { SvgIconComponent } from '@mui/icons-material';
import ChatIcon from '@mui/icons-material/ChatBubbleOutlineRounded';
import ParticipantIcon from '@mui/icons-material/DirectionsRunRounded';
import RaceFlowIcon from '@mui/icons-material/FlagRounded';
import PenaltyIcon from '@mui/icons-material/GavelRounded';
import MedicalIcon from '@mui/icons-material/MedicalServicesRounded';
import BellIcon from '@mui/icons-material/NotificationsRounded';
import PlaceIcon from '@mui/icons-material/PlaceOutlined';
import CourseIcon from '@mui/icons-material/RouteRounded';
import StatusIcon from '@mui/icons-material/SwapHorizRounded';
import TimingIcon from '@mui/icons-material/TimerOutlined';
import { Box, Chip, Tooltip, Typography } from '@mui/material';
import { alpha, lighten, useTheme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { PexlaAction } from '../../../domain/generated/records';
import { errorText } from '../../../ui/toasts/toasts';
import { lookOf, pexlaActionChip, pexlaActionColor, trimmed, type ActionLook } from './pexlaActions';

const ICONS: Record<ActionLook, SvgIconComponent> = {
  TEAM_CHAT: ChatIcon,
  PENALTY_BONUS: PenaltyIcon,
  STATUS_CHANGE: StatusIcon,
  MEDICAL: MedicalIcon,
  PARTICIPANT: ParticipantIcon,
  TIMING: TimingIcon,
  RACE_FLOW: RaceFlowIcon,
  COURSE: CourseIcon,
  GENERAL: BellIcon,
};

/** If `action` is missing, the icon is a grey bell. */
export function ActionBadge({ action }: { action?: PexlaAction }) {
  const theme = useTheme();
  const Icon = ICONS[lookOf(action)];
  const bgcolor = action ? pexlaActionColor(action, theme) : 'grey.600';
  return (
    <Box sx={{ display: 'flex', flexShrink: 0, p: 0.5, borderRadius: '50%', bgcolor }}>
      <Icon sx={{ fontSize: 16, color: 'common.white' }} />
    </Box>
  );
}

function ActionChip({ action }: { action: PexlaAction }) {
  const { t } = useTranslation();
  const chip = pexlaActionChip(action, useTheme(), t);
  if (!chip) return null;
  const { label, color } = chip;
  const look = { color: lighten(color, 0.6), borderColor: alpha(color, 0.45), bgcolor: alpha(color, 0.16) };
  return <Chip size="small" variant="outlined" label={label} sx={{ height: 20, fontWeight: 700, ...look }} />;
}

interface ActionHeadlineProps {
  action?: PexlaAction;
  text: string;
  hasChip?: boolean;
  /** Shown after the text and the chip. */
  children?: ReactNode;
}

export function ActionHeadline({ action, text, hasChip = true, children }: ActionHeadlineProps) {
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: 1 }}>
      <ActionBadge action={action} />
      <Tooltip title={text} describeChild>
        <Typography variant="body2" noWrap sx={{ fontWeight: 700 }}>
          {text}
        </Typography>
      </Tooltip>
      {action && hasChip && <ActionChip action={action} />}
      {children}
    </Box>
  );
}

export function ActionOrigin({ judge, places }: { judge: string; places: string }) {
  return (
    <Typography variant="caption" component="div" noWrap sx={{ color: 'text.secondary' }}>
      {judge}
      {judge && places && ' • '}
      {places && <PlaceIcon sx={{ fontSize: 13, mr: 0.25, verticalAlign: 'text-top' }} />}
      {places}
    </Typography>
  );
}

/** The reason why the judge's action, such as a penalty, could not be applied. */
export function ActionFailure({ action }: { action: PexlaAction }) {
  const error = trimmed(action.error);
  if (!error) return null;
  return (
    <Typography variant="body2" sx={{ color: 'error.light' }}>
      {errorText(error)}
    </Typography>
  );
}

export function TimeCaption({ children }: { children: ReactNode }) {
  return (
    <Typography variant="caption" sx={{ ml: 'auto', pl: 1, flexShrink: 0, color: 'text.secondary' }}>
      {children}
    </Typography>
  );
}
