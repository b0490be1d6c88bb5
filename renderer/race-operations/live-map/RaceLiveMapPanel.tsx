/*
 * Draws the full-size live map of a race: the course, the estimated participants as dots, and the
 * controls laid over them. The panel holds the Leaflet map in state, because MapCanvas creates it
 * and reports it through onMap; only then do the dots mount. The dots live in a child component
 * that asks for the current leaders, narrows them to the display mode and extra bibs of the view,
 * and keeps its own selection and hover. Leaving the map goes through view.change, which the
 * tracking points panel uses as well.
 */
import FitScreen from '@mui/icons-material/FitScreen';
import ZoomIn from '@mui/icons-material/ZoomIn';
import ZoomOut from '@mui/icons-material/ZoomOut';
import { Box, Button, Chip } from '@mui/material';
import { useTheme } from '@mui/material/styles';
import type L from 'leaflet';
import { Fragment, useEffect, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { useRaceSimulation } from '../../data/simulation/RaceSimulationProvider';
import type { RaceLiveTrackingModel } from '../../domain/course/liveTracking';
import type { TrackingRow } from '../../domain/course/trackingLeaders';
import type { GenderMapping, Race } from '../../domain/generated/records';
import { useLeadersOnCourse } from '../../participants/live-tracking/useLiveTracking';
import { MapButton } from '../../ui/map/MapButton';
import { MapCanvas } from '../../ui/map/MapCanvas';
import { MapDot } from '../../ui/map/MapDot';
import { fitRoute } from '../../ui/map/mapShapes';
import { mapOverlayStyle } from '../../ui/map/mapView';
import { participantTitle, selectLiveMapParticipants } from './liveMapModel';
import { ParticipantCard } from './ParticipantCard';
import { TrackingPointsPanel } from './TrackingPointsPanel';
import { useCourseOnMap } from './useCourseOnMap';
import type { LiveMapView } from './useLiveMapView';

/** When the map opens, the panels over it stay expanded for this time. */
const INTRO_MS = 2400;
/** The simulator covers the top right corner of the map. */
const SIMULATOR_ROOM = 404;
/**
 * These are palette keys, not colors. The dots read the main shade of each from the current theme,
 * so they follow a change of theme.
 */
const THEME_COLORS = ['warning', 'info', 'secondary', 'success', 'error'] as const;
/**
 * With the five theme colors before them, these make twelve, so the thirteenth dot has the color
 * of the first again.
 */
const FURTHER_COLORS = ['#00C2A8', '#8F6CFF', '#FF8A48', '#34C759', '#FF4D8D', '#4DB6FF', '#FFD166'];

interface Tracking {
  race: Partial<Race>;
  /** The race must be trackable. */
  course: RaceLiveTrackingModel;
  classicalProgress: readonly TrackingRow[];
  genderMapping: GenderMapping | null | undefined;
  view: LiveMapView;
}

interface RaceLiveMapPanelProps extends Tracking {
  /**
   * The caller renders the card, but the map decides when it folds: it gets false during the intro
   * and true afterwards.
   */
  progressCard: (isFolded: boolean) => ReactNode;
}

/** The positions of the participants are estimated. */
export function RaceLiveMapPanel({ progressCard, ...tracking }: RaceLiveMapPanelProps) {
  const { race, course, view } = tracking;
  const { t } = useTranslation();
  // Null until MapCanvas hands over the map, so whatever uses it must accept null or, like
  // Participants, wait to be mounted.
  const [map, setMap] = useState<L.Map | null>(null);
  useCourseOnMap(map, course, race.name);

  // Pixels kept free at the right edge, shared by the button, the tracking points panel and the
  // width of the progress card. With the simulator closed, the card gets the full width minus
  // 310px; with it open, minus 702px. On a map 1000px wide, the open simulator would leave 298px,
  // so clamp raises the card to its minimum of 340px.
  const right = useRaceSimulation((state) => state.isDialogOpen) ? SIMULATOR_ROOM : 12;
  const [mapIntroActive, setMapIntroActive] = useState(true);
  // Runs once per mount, so the intro never comes back while the map is open. The cleanup cancels
  // the timer if the panel closes earlier.
  useEffect(() => {
    const timer = setTimeout(() => setMapIntroActive(false), INTRO_MS);
    return () => clearTimeout(timer);
  }, []);

  return (
    <Box sx={{ position: 'relative', height: 1, overflow: 'hidden', isolation: 'isolate' }}>
      <MapCanvas onMap={setMap} />
      {map && <Participants map={map} {...tracking} />}
      <Box
        sx={{
          position: 'absolute',
          top: 12,
          left: 12,
          width: `clamp(340px, 100% - ${right + 298}px, 560px)`,
        }}
      >
        {progressCard(!mapIntroActive)}
      </Box>
      <Button
        variant="contained"
        onClick={() => view.change({ isLiveMapView: false })}
        sx={{ position: 'absolute', top: 12, right }}
      >
        {t('Dashboard')}
      </Button>
      <TrackingPointsPanel view={view} mapIntroActive={mapIntroActive} right={right} />
      <Chip size="small" label={t('BETA')} sx={{ ...mapOverlayStyle, right: 60, bottom: 28 }} />
      <Box sx={{ ...mapOverlayStyle, right: 12, bottom: 28, display: 'grid' }}>
        <MapButton
          label={t('Center map to route')}
          icon={FitScreen}
          onClick={() => map && fitRoute(map, course.routePoints, { animate: true })}
        />
        <MapButton label={t('Zoom in')} icon={ZoomIn} onClick={() => map?.zoomIn()} />
        <MapButton label={t('Zoom out')} icon={ZoomOut} onClick={() => map?.zoomOut()} />
      </Box>
    </Box>
  );
}

/** A separate component, because it renders with every tick of the clock. */
function Participants({
  map,
  race,
  course,
  classicalProgress,
  genderMapping,
  view,
}: Tracking & { map: L.Map }) {
  const { t } = useTranslation();
  const { palette } = useTheme();
  // Selection and hover hold participant tokens rather than leader objects, so they still match
  // when the leaders are computed anew.
  const [selected, setSelected] = useState<string | null>(null);
  const [hovered, setHovered] = useState<string | null>(null);
  // A click on the map clears the selection. Leaflet removes just the listener it is given, so on
  // and off must get the same function.
  useEffect(() => {
    const clear = () => setSelected(null);
    map.on('click', clear);
    return () => void map.off('click', clear);
  }, [map]);

  const leaders = useLeadersOnCourse(course, race, classicalProgress);
  const drawn = selectLiveMapParticipants({
    leaders,
    displayMode: view.liveMapDisplayMode,
    extraBibs: view.bibs,
    genderMapping,
    t,
  });
  // A token is gone when its participant is no longer drawn, for example after a change of the
  // display mode. Null never counts as gone, which is what ends the resets below.
  const isGone = (token: string | null) =>
    token !== null && !drawn.some(({ leader }) => leader.participantToken === token);
  // Setting state while rendering makes React render this component again at once. It happens a
  // single time per lost token, because the token is null in the next pass. Without the reset, the
  // card would reappear by itself when the participant is drawn again.
  if (isGone(selected)) setSelected(null);
  if (isGone(hovered)) setHovered(null);

  const colors = [...THEME_COLORS.map((name) => palette[name].main), ...FURTHER_COLORS];
  // The color goes by the place in the drawn list, not by participant, so a dot can change its
  // color when the race order or the selection changes.
  return drawn.map((tracked, index) => {
    const { participantToken: token, point } = tracked.leader;
    // Pressing the selected dot again clears the selection. Hovering shows the card too, but
    // leaves the selection as it is, so two cards can be open at once.
    const isSelected = token === selected;
    return (
      <Fragment key={token}>
        <MapDot
          map={map}
          point={point}
          color={colors[index % colors.length]!}
          label={participantTitle(tracked.leader)}
          emphasized={isSelected}
          onPress={() => setSelected(isSelected ? null : token)}
          onHover={(isOver) => setHovered(isOver ? token : null)}
        />
        {(isSelected || token === hovered) && (
          <ParticipantCard
            map={map}
            tracked={tracked}
            routeDistanceMeters={course.routeDistanceMeters}
            genderMapping={genderMapping}
            isSelected={isSelected}
          />
        )}
      </Fragment>
    );
  });
}
