/*
 * Renders the leader of one gender as a clickable card with bib, name, change of position, last
 * checkpoint and race time. The status tints the frame and the gender colours the bib. While the
 * pointer is over the card, the time since the checkpoint was crossed replaces the race time.
 * Without a leader, an empty frame with a dash takes up the same space.
 */
import PlaceOutlined from '@mui/icons-material/PlaceOutlined';
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import { alpha, useTheme, type Theme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import { formatDistanceToNow } from 'date-fns';
import { useState } from 'react';
import { formatRaceTime } from '../../domain/formats/formatRaceTime';
import { parseTolerantDate } from '../../domain/formats/parseTolerantDate';
import type { GenderMapping } from '../../domain/generated/records';
import type { RaceLeader } from '../../domain/results/raceLeaders';
import { getParticipantGenderColor } from '../../grids/columns/colors';
import { PositionChangeBadge } from './PositionChangeBadge';

interface RaceLeaderCardProps {
  leader: RaceLeader | null;
  /**
   * Decides the bib's colour only when the leader's record has no gender.
   */
  targetGender: 'male' | 'female';
  genderMapping: GenderMapping | null | undefined;
  timekeeping: string | null | undefined;
  onOpenParticipant: (leader: RaceLeader) => void;
}

/**
 * The text stays dark in light and dark themes alike, since it stands on the gender colour and not
 * on the card's surface.
 */
const pill = { px: 0.75, borderRadius: 1, color: '#161616', fontWeight: 700, fontSize: '0.8rem' };
/**
 * Shared by the empty and the filled card so that both have the same size. It sets no border
 * colour, which each card adds itself.
 */
const frame = {
  boxSizing: 'border-box',
  width: 1,
  height: 1,
  px: 1.25,
  py: 1,
  borderRadius: 2,
  border: 1,
} as const;

export function RaceLeaderCard({ leader, targetGender, ...rest }: RaceLeaderCardProps) {
  const { genderMapping, timekeeping, onOpenParticipant } = rest;
  const theme = useTheme();
  const [isHovered, setIsHovered] = useState(false);
  // Hooks have to stay above this return, because a leader may appear or vanish between renders.
  if (!leader) {
    return (
      <Box
        sx={{
          ...frame,
          borderColor: 'divider',
          display: 'grid',
          placeItems: 'center',
          color: 'text.disabled',
        }}
      >
        —
      </Box>
    );
  }

  // The male colour doubles as the fallback, both for getParticipantGenderColor and for a palette
  // without a colour for targetGender.
  const { male, [targetGender]: ownColor } = theme.palette.genderColors;
  const genderColor = leader.gender
    ? getParticipantGenderColor(genderMapping, leader, theme, male)
    : (ownColor ?? male);
  const crossedAt = parseTolerantDate(leader.checkpointTimestamp);
  // Only null counts as a missing time. A time of 0 is formatted like any other.
  const raceTime =
    leader.raceTimeMillis === null ? '--:--' : formatRaceTime(timekeeping, leader.raceTimeMillis);
  // Worked out only while hovering, for example "3 minutes ago". Without a usable timestamp the
  // value is falsy and the race time stays. No timer refreshes the text, so it is as old as the
  // last render.
  const timeAgo = isHovered && crossedAt && formatDistanceToNow(crossedAt, { addSuffix: true });
  return (
    <Box
      component={ButtonBase}
      onClick={() => onOpenParticipant(leader)}
      onMouseEnter={() => setIsHovered(true)}
      onMouseLeave={() => setIsHovered(false)}
      sx={{ ...frame, ...statusTones(leader.status, theme), display: 'block', textAlign: 'left' }}
    >
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 1 }}>
        <Box component="span" sx={{ ...pill, bgcolor: genderColor }}>
          #{leader.bib}
        </Box>
        <Typography noWrap sx={{ flex: 1, minWidth: 0, fontWeight: 600 }}>
          {leader.name}
        </Typography>
        <PositionChangeBadge value={leader.positionChange} />
      </Box>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 0.5, mt: 0.5, color: 'text.secondary' }}>
        <PlaceOutlined sx={{ fontSize: 16 }} />
        <Typography noWrap variant="body2" sx={{ flex: 1, minWidth: 0 }}>
          {leader.checkpointLabel}
        </Typography>
        <Typography noWrap variant="body2" sx={{ color: 'text.primary', fontVariantNumeric: 'tabular-nums' }}>
          {timeAgo || raceTime}
        </Typography>
      </Box>
    </Box>
  );
}

/**
 * FINISH and IN_RACE tint the border at 50% and the background at 10% of their colour. Any other
 * status, null included, gets the same neutral border as the empty card.
 */
function statusTones(status: string | null, { palette }: Theme) {
  const color = status === 'FINISH' ? palette.success.main : status === 'IN_RACE' ? palette.info.main : null;
  return color
    ? { borderColor: alpha(color, 0.5), bgcolor: alpha(color, 0.1) }
    : { borderColor: 'divider', bgcolor: 'transparent' };
}
