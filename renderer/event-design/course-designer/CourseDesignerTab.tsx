/*
 * Loads the races and checkpoints of an event and, once they allow it, shows the map-based course
 * designer. The outer component handles loading, failure and events without a classical race, so
 * the inner one starts with at least one race. The inner component joins the hooks for the draft,
 * the location, the import and the map, and lays the toolbar, panel and dialogs over the canvas.
 * These parts share one designer object, whose state they read and whose apply function they call
 * to change it.
 */
import MapOutlined from '@mui/icons-material/MapOutlined';
import { Box, Chip, Paper, Typography } from '@mui/material';
import type L from 'leaflet';
import { useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { GetCheckpointsListDocument, GetRacesListDocument } from '../../data/generated/graphql';
import { isClassicalRace } from '../../domain/rules/raceRecord';
import { useEventCheckpoints, useEventRaces } from '../../domain/stores/useEventData';
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog';
import { LearnMore } from '../../ui/dialogs/LearnMore';
import { MapCanvas } from '../../ui/map/MapCanvas';
import { mapOverlayStyle } from '../../ui/map/mapView';
import { MenuFailure } from '../../ui/menus/MenuFailure';
import { useFirstLoading } from '../../ui/menus/useFirstLoading';
import { CheckpointsPanel, PANEL_SPACE } from './CheckpointsPanel';
import { CourseContextMenu } from './CourseContextMenu';
import { CourseToolbar } from './CourseToolbar';
import { updateState, type DesignerState } from './designerState';
import { LocationDialog } from './LocationDialog';
import { ROUTE_FILE_TYPES } from './routeFile';
import { useCourseDesigner, type CourseDesignerProps } from './useCourseDesigner';
import { useCourseMap, useCourseView } from './useCourseMap';
import { useMapLocation } from './useMapLocation';
import { useRouteImport } from './useRouteImport';

/** Each click adds a point to the route, so a double-click must not zoom the map. */
const MAP_OPTIONS = { doubleClickZoom: false };

export function CourseDesignerTab({ event_token, tabId }: { event_token: string; tabId: string }) {
  const { t } = useTranslation();
  const { races: allRaces, ...racesQuery } = useEventRaces(event_token);
  const { checkpoints, ...checkpointsQuery } = useEventCheckpoints(event_token);
  // Keeps the same array between renders until the races change, so code that compares it by
  // reference does not see a new list each time.
  const races = useMemo(() => allRaces.filter(isClassicalRace), [allRaces]);
  // Looks at all races, not just the classical ones, so an event with only time trials does not
  // count as still loading.
  const isIncomplete = allRaces.length === 0 || checkpoints.length === 0;
  const isLoading = useFirstLoading(isIncomplete && (racesQuery.loading || checkpointsQuery.loading));

  if (isLoading) return <Typography sx={{ p: 3 }}>{t('Loading course designer...')}</Typography>;
  // An error matters only while a list is empty. With both lists filled, the designer stays usable
  // after a failed refresh.
  if (isIncomplete && (racesQuery.error ?? checkpointsQuery.error)) {
    return <MenuFailure queries={[GetRacesListDocument, GetCheckpointsListDocument]} />;
  }
  // Comes after the loading and error checks, because an empty list means "no classical race" only
  // once the answer is in.
  if (races.length === 0) {
    return (
      <Paper sx={{ maxWidth: 460, mx: 'auto', mt: 8, p: 3, textAlign: 'center' }}>
        <MapOutlined fontSize="large" color="primary" />
        <Typography variant="h6" component="h2">
          {t('Course Designer')}
        </Typography>
        <Typography sx={{ color: 'text.secondary' }}>
          {t(
            'Create at least one classical race before opening the course designer. Time-trial and laps races are not supported in this first version.',
          )}
        </Typography>
      </Paper>
    );
  }
  // The checkpoints can still be empty here, since an event may have races before it has
  // checkpoints.
  return <CourseDesigner event_token={event_token} tabId={tabId} races={races} checkpoints={checkpoints} />;
}

function CourseDesigner(props: CourseDesignerProps) {
  const { t } = useTranslation();
  const designer = useCourseDesigner(props);
  const { state, apply } = designer;
  // Null on the first render, until the canvas hands over its map. The hooks and components that
  // receive it have to cope with that.
  const [map, setMap] = useState<L.Map | null>(null);
  // Kept here because both the map hook and the panel's switch need it.
  const [showsUnused, setShowsUnused] = useState(true);
  // The order of these hooks follows their inputs: the location needs the designer and the map,
  // and the import needs the designer and the location.
  const location = useMapLocation(designer, map);
  // A route that would replace an unsaved one waits in pendingRoute until the confirmation dialog
  // at the end applies or dismisses it.
  const { importRouteFile, pendingRoute, applyRoute, dismiss } = useRouteImport(designer, location);
  const { menu, closeMenu } = useCourseMap(map, designer, showsUnused);
  useCourseView(map, designer, location.eventPlace?.point);

  const chooser = useRef<HTMLInputElement>(null);
  // Closes the race location dialog and ends any task first, so neither is still active when the
  // imported route arrives.
  function chooseFile(): void {
    apply(updateState({ engaged: true, isRaceLocationOpen: false, task: null }));
    // Opens the browser's file chooser through the hidden input. Browsers allow this only in
    // response to a user action, so it has to run directly in the click handler.
    chooser.current?.click();
  }

  // The isolated stacking context keeps the z-indexes of map and overlays from competing with the
  // rest of the page. The toolbar's wrapper spans the map but ignores the pointer, so clicks in
  // its gaps reach the map. The location dialog's key combines the race and the open flag, so a
  // change of either remounts it with fresh state.
  return (
    <Box sx={{ position: 'relative', height: 1, isolation: 'isolate' }}>
      <MapCanvas options={MAP_OPTIONS} onMap={setMap} />
      {state.draft.routePoints.length < 2 && !location.isDialogOpen && <BuildHint />}
      {!state.isPanelOpen && (
        <Chip
          size="small"
          label={t('BETA')}
          sx={{ ...mapOverlayStyle, right: 12, bottom: 28, pointerEvents: 'none' }}
        />
      )}
      {location.isDialogOpen && (
        <LocationDialog
          key={`${state.raceToken} ${state.isRaceLocationOpen}`}
          designer={designer}
          location={location}
          onUpload={chooseFile}
        />
      )}
      <Box
        sx={{
          position: 'absolute',
          top: 12,
          left: 12,
          right: state.isPanelOpen ? PANEL_SPACE : 12,
          display: 'flex',
          alignItems: 'start',
          justifyContent: 'space-between',
          gap: 1.5,
          pointerEvents: 'none',
        }}
      >
        <CourseToolbar
          designer={designer}
          map={map}
          eventLocation={location.eventLocation}
          onUpload={chooseFile}
        />
        <StatusChips state={state} />
      </Box>
      {state.isPanelOpen && (
        <CheckpointsPanel
          designer={designer}
          map={map}
          showsUnused={showsUnused}
          onShowUnused={setShowsUnused}
        />
      )}
      {menu && <CourseContextMenu designer={designer} target={menu} onClose={closeMenu} />}
      <input
        hidden
        ref={chooser}
        type="file"
        accept={ROUTE_FILE_TYPES}
        onChange={({ target }) => {
          // Has to be read before the value is cleared, because clearing also empties the list of
          // files.
          const file = target.files?.[0];
          // Allows choosing the same file again.
          target.value = '';
          // No file is present if the user cancelled, and then nothing is imported.
          if (file) void importRouteFile(file);
        }}
      />
      <ConfirmationDialog
        open={pendingRoute !== null}
        title={t('Replace route')}
        description={t('The route you drew is not saved. The imported route will replace it.')}
        acceptLabel="Replace route"
        cancelLabel="Keep editing"
        handleClose={dismiss}
        handleAccept={() => void (pendingRoute && applyRoute(pendingRoute))}
      />
    </Box>
  );
}

/**
 * Compares moving with undefined because 0 is a valid index: moving the first point has to show
 * "point 1".
 */
function StatusChips({ state: { dirty, task, draft } }: { state: DesignerState }) {
  const { t } = useTranslation();
  // Without a placing task this searches for undefined and finds nothing, so the chip stays
  // hidden.
  const placed = draft.checkpoints.find((each) => each.checkpoint_token === task?.placing);
  return (
    <Box role="status" sx={{ display: 'grid', justifyItems: 'end', gap: 1 }}>
      {dirty && <Chip color="warning" label={t('Unsaved changes')} />}
      {task?.moving !== undefined && (
        <Chip
          color="primary"
          label={t('Click the map to move {{value}}', {
            value: t('point {{value}}', { value: task.moving + 1 }),
          })}
        />
      )}
      {placed && (
        <Chip color="primary" label={t('Click the map to place {{value}}', { value: placed.name })} />
      )}
    </Box>
  );
}

/**
 * Appears while the route has fewer than two points, which is too few to draw a line, and gives
 * way to the location dialog.
 */
function BuildHint() {
  const { t } = useTranslation();
  return (
    <Box sx={{ ...mapOverlayStyle, bottom: 28, left: '50%', translate: '-50%', maxWidth: 460, p: 2 }}>
      <Typography sx={{ fontWeight: 700 }}>{t('Build the course')}</Typography>
      <Typography variant="body2" sx={{ color: 'text.secondary' }}>
        {t(
          'Draw or import the race route and place checkpoints on the map in whichever order works best. You can start with the route and then map checkpoints, or place checkpoints first and route through them afterwards.',
        )}{' '}
        <LearnMore page="course-designer" />
      </Typography>
    </Box>
  );
}
