/*
 * Draws a card above a tracked participant's dot on a Leaflet map, with the name, role, position
 * and forecast figures. The position on screen is not stored: each render asks the map where the
 * participant's point lies now. Map events therefore only have to trigger a render. Changed
 * participant data arrives through the props and moves the card in the same way.
 */
import FemaleIcon from '@mui/icons-material/Female';
import MaleIcon from '@mui/icons-material/Male';
import { Box, Chip, Typography } from '@mui/material';
import type L from 'leaflet';
import { useEffect, useReducer } from 'react';
import { useTranslation } from 'react-i18next';
import { leaderForecast } from '../../domain/course/leaderForecast';
import type { GenderMapping } from '../../domain/generated/records';
import { mapGenderValue } from '../../domain/rules/genderMapping';
import { mapOverlayStyle } from '../../ui/map/mapView';
import { TrackingBadge } from '../../ui/map/TrackingBadge';
import { TrackingFigure } from '../../ui/map/TrackingFigure';
import { participantTitle, type LiveMapTrackedParticipant } from './liveMapModel';

interface ParticipantCardProps {
  map: L.Map;
  tracked: LiveMapTrackedParticipant;
  routeDistanceMeters: number;
  genderMapping: GenderMapping | null | undefined;
  isSelected: boolean;
}

/**
 * A square of 12 pixels, made of padding alone and turned by 45 degrees. Its centre sits on the
 * card's lower edge, so the lower half shows as an arrow in the card's own colour.
 */
const pointer = {
  content: '""',
  position: 'absolute',
  left: 'calc(50% - 6px)',
  bottom: -6,
  p: '6px',
  rotate: '45deg',
  bgcolor: 'inherit',
};

/** Moves with the participant's dot on the map. */
export function ParticipantCard({
  map,
  tracked,
  routeDistanceMeters,
  genderMapping,
  isSelected,
}: ParticipantCardProps) {
  const { t } = useTranslation();
  // The number itself is not used; it only changes so that React renders again.
  const [, rerender] = useReducer((moves: number) => moves + 1, 0);
  useEffect(() => {
    // Leaflet takes several event names separated by spaces. The handler keeps its identity
    // between renders, so the cleanup removes exactly the one that was added.
    map.on('move zoom resize', rerender);
    return () => void map.off('move zoom resize', rerender);
  }, [map]);

  const { leader, eyebrowLabel, roleChipLabel, showPosition } = tracked;
  // Pixels from the top left corner of the map container, so the card must be placed relative to
  // that same box. The value is outdated after each move or zoom.
  const { x, y } = map.latLngToContainerPoint(leader.point);
  const { isFemale, isMale } = mapGenderValue(genderMapping, leader.gender);
  const forecast = leaderForecast(leader, routeDistanceMeters);
  // Stays empty if the forecast has no time to go, so that no half-filled phrase appears.
  const timeToGo = forecast.timeToGo && t('in approx {{duration}}', { duration: forecast.timeToGo });
  // A figure without a value is skipped when the grid is drawn. The caption also serves as the
  // React key, so captions must differ.
  const figures = [
    { caption: t('Race time'), value: forecast.raceTime },
    { caption: t('Pace'), value: forecast.pace },
    { caption: t('Distance to go'), value: forecast.distanceToGo },
    { caption: t('Predictive finish'), value: forecast.finishTime, note: timeToGo },
    { caption: t('Last checkpoint'), value: leader.lastCheckpointName },
    { caption: t('Next checkpoint'), value: leader.nextCheckpointName },
  ];
  // For a point at x 300 and y 200 the card gets left 300 and top 180, then shifts by half its
  // width and its full height. Its lower edge thus ends 20 pixels above the point, whatever its
  // height. The changing values go into style, because sx would create new CSS classes with each
  // move. Unless selected, the card lets the pointer through to the map.
  return (
    <Box
      role="tooltip"
      aria-label={participantTitle(leader)}
      style={{ left: x, top: y - 20 }}
      sx={{
        ...mapOverlayStyle,
        zIndex: 2,
        width: 280,
        p: 1.5,
        translate: '-50% -100%',
        pointerEvents: isSelected ? 'auto' : 'none',
        '&::after': pointer,
      }}
    >
      <Typography sx={{ fontSize: 11, color: 'text.secondary' }}>{eyebrowLabel}</Typography>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 0.5 }}>
        {isFemale && <FemaleIcon fontSize="small" sx={{ color: 'genderColors.female' }} />}
        {isMale && <MaleIcon fontSize="small" sx={{ color: 'genderColors.male' }} />}
        <Typography noWrap variant="body2" sx={{ flex: 1, fontWeight: 700 }}>
          {participantTitle(leader)}
        </Typography>
        <TrackingBadge leader={leader} />
      </Box>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 1, my: 0.75, fontSize: 12 }}>
        {roleChipLabel && (
          <Chip size="small" label={roleChipLabel} sx={{ fontSize: 10, textTransform: 'uppercase' }} />
        )}
        {showPosition && leader.position !== null && t('Pos {{value}}', { value: leader.position })}
      </Box>
      <Box sx={{ display: 'grid', gridTemplateColumns: '1fr 1fr', gap: 0.75 }}>
        {figures.map((figure) => figure.value && <TrackingFigure key={figure.caption} {...figure} />)}
      </Box>
    </Box>
  );
}
