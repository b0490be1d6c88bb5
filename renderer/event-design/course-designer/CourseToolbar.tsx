/*
 * Renders the bar of map controls above the course map, with a row of facts about the current
 * draft beneath the buttons. Nothing is edited here directly: buttons hand a step to the
 * designer's `apply`, or call `load` to replace the draft with that of a race. The shared `state`
 * comes back through `designer` and decides which buttons are enabled. Actions that would throw
 * away work, such as switching races with unsaved edits or clearing the route, first go through a
 * confirmation dialog whose open state is local to the small component that owns the button.
 */
import DeleteSweepOutlined from '@mui/icons-material/DeleteSweepOutlined';
import EditLocationAltOutlined from '@mui/icons-material/EditLocationAltOutlined';
import FitScreen from '@mui/icons-material/FitScreen';
import FlagOutlined from '@mui/icons-material/FlagOutlined';
import PlaceOutlined from '@mui/icons-material/PlaceOutlined';
import Save from '@mui/icons-material/Save';
import SwapHoriz from '@mui/icons-material/SwapHoriz';
import Undo from '@mui/icons-material/Undo';
import UploadFile from '@mui/icons-material/UploadFile';
import ZoomIn from '@mui/icons-material/ZoomIn';
import ZoomOut from '@mui/icons-material/ZoomOut';
import { Box, Chip, MenuItem, TextField, Tooltip } from '@mui/material';
import type L from 'leaflet';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { routeLengthMeters } from '../../domain/course/route';
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog';
import { MapButton } from '../../ui/map/MapButton';
import { fitRoute } from '../../ui/map/mapShapes';
import { mapOverlayStyle } from '../../ui/map/mapView';
import { formatCourseDistance, MAX_ROUTE_HANDLES, type CourseDraft } from './courseDraft';
import { clearRoute, reverseRoute, updateState } from './designerState';
import type { Designer } from './useCourseDesigner';
import { useCourseSave } from './useCourseSave';

interface CourseToolbarProps {
  designer: Designer;
  /**
   * Null as long as there is no map. The zoom and fit buttons then do nothing when clicked, while
   * the editing buttons still work because they act on the state.
   */
  map: L.Map | null;
  /**
   * Shown among the facts when the draft has no location of its own.
   */
  eventLocation: string;
  onUpload: () => void;
}

export function CourseToolbar({ designer, map, eventLocation, onUpload }: CourseToolbarProps) {
  const { t } = useTranslation();
  const { state, apply, load } = designer;
  const route = state.draft.routePoints;
  // Opening the panel closes the race location dialog and ends a pending checkpoint placement, but
  // a task of another kind, such as moving a route point, continues. The step is built from the
  // state of this render, so it has to be rebuilt on each render to see the current task.
  const openPanel = updateState({
    isPanelOpen: true,
    engaged: true,
    isRaceLocationOpen: false,
    task: state.task?.placing ? null : state.task,
  });
  // The overrides have to follow the spread of `mapOverlayStyle`, because the later `position`
  // wins. With `static`, the bar takes part in its parent's layout. `pointerEvents: 'auto'` keeps
  // it clickable even if an ancestor turns pointer events off.
  return (
    <Box
      sx={{
        ...mapOverlayStyle,
        position: 'static',
        flex: '0 1 860px',
        minWidth: 0,
        p: 1.25,
        pointerEvents: 'auto',
      }}
    >
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 0.5, mb: 1 }}>
        <RaceSelector designer={designer} />
        <MapButton label={t('Upload GPX / KML')} icon={UploadFile} onClick={onUpload} />
        <ClearRouteButton designer={designer} />
        <MapButton
          label={t('Reverse route')}
          icon={SwapHoriz}
          disabled={route.length < 2}
          onClick={() => apply(reverseRoute)}
        />
        <MapButton
          label={t('Fit route')}
          icon={FitScreen}
          disabled={route.length < 2}
          onClick={() => map && fitRoute(map, route)}
        />
        <MapButton
          label={t('Race location')}
          icon={EditLocationAltOutlined}
          onClick={() => apply(updateState({ isRaceLocationOpen: true, task: null }))}
        />
        <MapButton
          label={t('Checkpoints')}
          icon={FlagOutlined}
          highlighted={state.isPanelOpen}
          onClick={() => apply(openPanel)}
        />
        <Box sx={{ flex: 1 }} />
        <MapButton label={t('Zoom out')} icon={ZoomOut} onClick={() => map?.zoomOut()} />
        <MapButton label={t('Zoom in')} icon={ZoomIn} onClick={() => map?.zoomIn()} />
        <MapButton
          label={t('Discard draft')}
          icon={Undo}
          disabled={!state.dirty}
          onClick={() => load(state.raceToken)}
        />
        <SaveButton designer={designer} />
      </Box>
      <CourseFacts draft={state.draft} eventLocation={eventLocation} />
    </Box>
  );
}

/**
 * The field is controlled by `state.raceToken`, so it keeps showing the current race while the
 * operator is being asked, and changes only after `load` has changed the state. Without unsaved
 * changes, the choice goes straight to `load`.
 */
function RaceSelector({ designer: { races, state, load } }: { designer: Designer }) {
  const { t } = useTranslation();
  // The token of the race that waits for confirmation. An empty string means that nothing is
  // waiting, and keeps the dialog closed.
  const [wanted, setWanted] = useState('');
  return (
    <>
      <TextField
        select
        size="small"
        label={t('Race')}
        value={state.raceToken}
        onChange={({ target }) => (state.dirty ? setWanted : load)(target.value)}
        sx={{ width: 200 }}
      >
        {races.map(({ race_token, name }) => (
          <MenuItem key={race_token} value={race_token ?? ''}>
            {name}
          </MenuItem>
        ))}
      </TextField>
      <ConfirmationDialog
        open={wanted !== ''}
        title={t('Switch race')}
        description={t(
          'This race draft has unsaved changes. If you switch races now, the current route and checkpoint edits will be discarded.',
        )}
        acceptLabel="Discard and switch"
        cancelLabel="Keep editing"
        handleClose={() => setWanted('')}
        handleAccept={() => {
          // An empty token stands for no choice, so it must not reach `load`.
          if (wanted) load(wanted);
          // Emptying the token is also what closes the dialog. Without it, the question would stay
          // open after the switch.
          setWanted('');
        }}
      />
    </>
  );
}

/**
 * Opens a question first and applies `clearRoute` only after the operator accepts. The button is
 * disabled while the route is empty, but a single point is enough to enable it, unlike reversing
 * and fitting, which need two.
 */
function ClearRouteButton({ designer: { state, apply } }: { designer: Designer }) {
  const { t } = useTranslation();
  const [isAsking, setAsking] = useState(false);
  function ask(): void {
    // Ends the running task and closes the location dialog before asking. This takes effect even
    // if the operator then cancels the question, so a started move does not resume.
    apply(updateState({ task: null, isRaceLocationOpen: false }));
    setAsking(true);
  }
  return (
    <>
      <MapButton
        label={t('Clear route')}
        icon={DeleteSweepOutlined}
        disabled={state.draft.routePoints.length === 0}
        onClick={ask}
      />
      <ConfirmationDialog
        open={isAsking}
        title={t('Clear route')}
        description={t('The selected race route will be cleared so you can start again from scratch.')}
        acceptLabel="Clear route"
        handleClose={() => setAsking(false)}
        handleAccept={() => {
          // Passes the step itself, not its result, so that `apply` can run it on the state.
          apply(clearRoute);
          setAsking(false);
        }}
      />
    </>
  );
}

/**
 * The button starts with `validateAndSaveCourse`. If `warnings` has entries, the dialog lists
 * them, and accepting calls `saveCourseDraft` directly, so the same warnings are not asked about
 * twice.
 */
function SaveButton({ designer }: { designer: Designer }) {
  const { t } = useTranslation();
  // `saving` blocks the button and puts the dialog into its loading state, which prevents a second
  // click from starting another save while one is running.
  const { saving, warnings, closeWarning, saveCourseDraft, validateAndSaveCourse } = useCourseSave(designer);
  return (
    <>
      <MapButton
        highlighted
        label={t('Save course')}
        icon={Save}
        disabled={!designer.state.dirty || saving}
        onClick={() => void validateAndSaveCourse()}
      />
      <ConfirmationDialog
        open={warnings.length > 0}
        isLoading={saving}
        title={t('Save with live tracking warning')}
        description={
          <Box sx={{ color: 'text.secondary' }}>
            {t('This course can be saved, but it is not yet valid for live tracking.')}
            <ul>
              {warnings.map((warning) => (
                <li key={warning}>{warning}</li>
              ))}
            </ul>
          </Box>
        }
        acceptLabel="Save anyway"
        cancelLabel="Review course"
        handleClose={closeWarning}
        handleAccept={() => void saveCourseDraft()}
      />
    </>
  );
}

function CourseFacts({ draft, eventLocation }: { draft: CourseDraft; eventLocation: string }) {
  const { t } = useTranslation();
  const { routePoints, checkpoints } = draft;
  // Measuring walks the whole route, so the result is kept until `routePoints` is a different
  // array. This relies on steps replacing the array instead of changing it in place.
  const meters = useMemo(() => routeLengthMeters(routePoints), [routePoints]);
  // Uses `||` rather than `??` because a draft without its own location holds an empty string. If
  // both are empty, the location chip is left out.
  const location = draft.defaultLocation || eventLocation;
  // Counts checkpoints, not passes: a checkpoint that serves as both start and finish counts once.
  const used = checkpoints.filter((each) => each.usedInSelectedRace).length;
  // Counts over all checkpoints of the draft, including those that the race does not use. With
  // three checkpoints of which two are used and one has a location, the chips show 2 and 1 / 3.
  const placed = checkpoints.filter((each) => each.location).length;
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 0.75 }}>
      {location && <Chip size="small" icon={<PlaceOutlined />} label={location} sx={{ maxWidth: 240 }} />}
      <Chip size="small" label={t('Race checkpoints: {{total}}', { total: used })} />
      <Chip
        size="small"
        label={t('Checkpoints mapped: {{placed}} / {{total}}', { placed, total: checkpoints.length })}
      />
      <Chip size="small" label={t('Distance: {{value}}', { value: formatCourseDistance(meters) })} />
      {routePoints.length > MAX_ROUTE_HANDLES && (
        <Tooltip
          describeChild
          title={t('This route has many points, so edit handles are sampled to keep the map responsive.')}
        >
          <Chip size="small" color="warning" label={t('Sampled handles')} />
        </Tooltip>
      )}
    </Box>
  );
}
