import { Box, Typography } from '@mui/material';
import { useTheme } from '@mui/material/styles';
import type L from 'leaflet';
import { useCallback, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { leaderForecast } from '../../domain/course/leaderForecast';
import type { RaceLiveTrackingModel } from '../../domain/course/liveTracking';
import type { LiveTrackingLeader, TrackingRow } from '../../domain/course/trackingLeaders';
import type { Race } from '../../domain/generated/records';
import { MapCanvas } from '../../ui/map/MapCanvas';
import { MapDot } from '../../ui/map/MapDot';
import { fitRoute, routeLines } from '../../ui/map/mapShapes';
import { mapOverlayStyle } from '../../ui/map/mapView';
import { checkpointGroupPin, routeStartPin } from '../../ui/map/trackedCourse';
import { TrackingBadge } from '../../ui/map/TrackingBadge';
import { TrackingFigure } from '../../ui/map/TrackingFigure';
import { useMapLayer } from '../../ui/map/useMapLayer';
import { useLeadersOnCourse } from './useLiveTracking';

const LIVE_MAP_FOCUS_HALF_SPAN_DEGREES = 0.0035;
const FIT_MARGIN = 0.2;
/** The map follows the participant, so the operator cannot move it. */
const MAP_OPTIONS: L.MapOptions = {
  dragging: false,
  scrollWheelZoom: false,
  doubleClickZoom: false,
  boxZoom: false,
  keyboard: false,
  touchZoom: false,
  zoomSnap: 0.25,
};

interface ParticipantLiveTrackingPanelProps {
  race: Race;
  course: RaceLiveTrackingModel;
  classicalProgress: readonly TrackingRow[];
  participantToken: string | null | undefined;
  width?: string;
  compact?: boolean;
}

/** Shows a participant's position, and a forecast for the rest of their race. */
export function ParticipantLiveTrackingPanel(props: ParticipantLiveTrackingPanelProps) {
  const { race, course, classicalProgress, participantToken, width = '100%', compact = false } = props;
  const { t } = useTranslation();
  const { palette } = useTheme();
  const [map, setMap] = useState<L.Map | null>(null);
  const leader = useLeadersOnCourse(course, race, classicalProgress, true).find(
    (each) => each.participantToken === participantToken,
  );

  const drawCourse = useCallback(() => {
    const start = routeStartPin(course, palette);
    return [
      ...routeLines(course.routePoints, { color: palette.primary.main, weight: 5 }),
      ...course.checkpointGroups.map((group) => checkpointGroupPin(group, palette)),
      ...(start ? [start] : []),
    ];
  }, [course, palette]);
  useMapLayer(map, drawCourse);

  const { lat, lng } = leader?.point ?? {};
  useEffect(() => {
    if (!map) return;
    if (lat === undefined || lng === undefined)
      return fitRoute(map, course.routePoints, { maxZoom: 14 }, FIT_MARGIN);
    const corners = [-LIVE_MAP_FOCUS_HALF_SPAN_DEGREES, LIVE_MAP_FOCUS_HALF_SPAN_DEGREES].map((span) => ({
      lat: lat + span,
      lng: lng + span,
    }));
    fitRoute(map, corners, { maxZoom: 16.5 }, FIT_MARGIN);
  }, [map, course.routePoints, lat, lng]);

  return (
    <Box
      component="section"
      aria-label={t('Live tracking')}
      sx={{
        position: 'relative',
        isolation: 'isolate',
        width,
        border: 1,
        borderColor: 'divider',
        borderRadius: 2,
        overflow: 'hidden',
        pointerEvents: 'none',
      }}
    >
      <Box sx={compact ? { p: 1.25 } : { ...mapOverlayStyle, zIndex: 1, top: 12, left: 12, right: 12, p: 1 }}>
        {leader ? (
          <Figures leader={leader} course={course} compact={compact} />
        ) : (
          <>
            <Typography variant="body2" sx={{ fontWeight: 700 }}>
              {t('No tracked position yet')}
            </Typography>
            <Typography variant="caption" sx={{ color: 'text.secondary' }}>
              {t(
                'Predictive tracking will appear here after this participant records a valid mapped checkpoint.',
              )}
            </Typography>
          </>
        )}
      </Box>
      <Box sx={{ position: 'relative', ...(compact ? { height: 260 } : { height: 1, minHeight: 340 }) }}>
        <MapCanvas options={MAP_OPTIONS} onMap={setMap} />
      </Box>
      {map && leader && (
        <MapDot emphasized map={map} point={leader.point} color={palette.warning.main} label={leader.name} />
      )}
      {leader && (
        <Box sx={{ ...mapOverlayStyle, right: 12, bottom: 24 }}>
          <TrackingBadge leader={leader} />
        </Box>
      )}
    </Box>
  );
}

function Figures({
  leader,
  course,
  compact,
}: {
  leader: LiveTrackingLeader;
  course: RaceLiveTrackingModel;
  compact: boolean;
}) {
  const { t } = useTranslation();
  const forecast = leaderForecast(leader, course.routeDistanceMeters);
  const timeToGo = forecast.timeToGo && t('in approx {{duration}}', { duration: forecast.timeToGo });
  return (
    <Box
      sx={{
        display: 'grid',
        gap: 1,
        gridTemplateColumns: compact ? '1fr 1fr' : '.85fr .95fr .85fr .85fr 1.35fr',
      }}
    >
      <TrackingFigure caption={t('To go')} value={forecast.distanceToGo} />
      <TrackingFigure caption={t('Pace')} value={forecast.pace} />
      <TrackingFigure caption={t('Last')} value={leader.lastCheckpointName} />
      <TrackingFigure caption={t('Next')} value={leader.nextCheckpointName} />
      <TrackingFigure caption={t('Finish')} value={forecast.finishTime} note={timeToGo} />
    </Box>
  );
}
