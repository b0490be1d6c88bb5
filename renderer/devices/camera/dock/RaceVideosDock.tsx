/*
 * Shows the race videos in a floating dock that can be open, minimized or closed. `RaceVideosDock`
 * decides whether there is anything to show, `Dock` handles the window and its buttons, and
 * `DockBody` holds the camera choice and the player. The mode and the chosen camera come from the
 * shared race videos state, so other screens can open the dock, while size and position come from
 * `useDockGeometry`.
 */
import Close from '@mui/icons-material/Close';
import CloseFullscreen from '@mui/icons-material/CloseFullscreen';
import ExpandLess from '@mui/icons-material/ExpandLess';
import OpenInFull from '@mui/icons-material/OpenInFull';
import OpenInNew from '@mui/icons-material/OpenInNew';
import Remove from '@mui/icons-material/Remove';
import VerticalAlignBottom from '@mui/icons-material/VerticalAlignBottom';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import MenuItem from '@mui/material/MenuItem';
import Stack from '@mui/material/Stack';
import TextField from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { DockButton, DockTitleBar } from '../../../ui/docks/DockTitleBar';
import { FloatingDock } from '../../../ui/docks/FloatingDock';
import { useCssLength } from '../../../ui/docks/useCssLength';
import { lazyComponent } from '../../../ui/lazyComponent';
import { LazyScreen } from '../../../ui/LazyScreen';
import { interfaceIcons } from '../../device-cards/interfaceIcons';
import { useCheckpointOptions } from '../../device-cards/useCheckpointOptions';
import { checkpointNameOf, mergeVistrelDeviceRows } from '../inventory/cameraRows';
import { useEventCameraInventory, useRaceVideos } from '../RaceVideosProvider';
import { VistrelErrorNotice } from '../service/VistrelErrorNotice';
import { NOT_ASSIGNED } from '../service/vistrelErrors';
import type { VistrelCamera } from '../service/vistrelRecords';
import { useDockGeometry } from './useDockGeometry';

const RACE_VIDEOS_DOCK_ID = 'race-videos';

/** Loaded on demand, because it includes the video player library. */
const VistrelCameraPanel = lazyComponent(() => import('../panel/VistrelCameraPanel'), 'VistrelCameraPanel');

/** Visible on every screen if the event has cameras. */
export function RaceVideosDock() {
  const { cameras, error } = useEventCameraInventory();
  const { cameraId } = useRaceVideos();
  // A chosen camera or an error keeps the dock in place even with an empty list, so that the
  // operator can still read what happened.
  if (cameras.length === 0 && !cameraId && !error) return null;
  // The merge receives no other devices here, so its rows come from the cameras alone.
  return <Dock cameras={mergeVistrelDeviceRows<never>([], cameras).map((row) => row.camera)} />;
}

function Dock({ cameras }: { cameras: VistrelCamera[] }) {
  const { t } = useTranslation();
  const { cameraId, mode, setMode, watch } = useRaceVideos();
  const isOpen = mode === 'open';
  // The hook is told whether the dock is collapsed. `contentRef` has to stay on the box that wraps
  // both the title bar and the body.
  const { x, y, width, maxHeight, coveredWidth, layout, changeLayout, contentRef } = useDockGeometry(!isOpen);
  // Publishes the covered width as a CSS variable, which lets other styles make room for the dock.
  useCssLength('--tvk-videos-dock-width', coveredWidth);
  const { large, detached } = layout;

  // Used by the button in the title bar and by "Expand video".
  function expand(): void {
    // Falls back to the first camera if none is chosen or the chosen one is no longer listed. With
    // cameras a and b and an empty `cameraId`, this opens a. `watch` also sets the mode to open,
    // so `setMode` is needed only when the list is empty.
    const camera = cameras.find(({ id }) => id === cameraId) ?? cameras[0];
    if (camera) watch(camera.id);
    else setMode('open');
  }

  // The buttons depend on the mode. A closed dock has none of them, and the "Race Videos" button
  // in the title bar is what opens it again. Detaching passes on the current `x` and `y`, so the
  // new layout starts from where the dock is now.
  const buttons = (
    <>
      {isOpen && (
        <>
          <DockButton
            label={t(large ? 'Smaller video' : 'Larger video')}
            icon={large ? CloseFullscreen : OpenInFull}
            onClick={() => changeLayout({ large: !large })}
          />
          <DockButton
            label={t(detached ? 'Attach to footer' : 'Detach')}
            icon={detached ? VerticalAlignBottom : OpenInNew}
            onClick={() => changeLayout({ detached: !detached, x, y })}
          />
          <DockButton label={t('Minimize video')} icon={Remove} onClick={() => setMode('minimized')} />
        </>
      )}
      {mode === 'minimized' && <DockButton label={t('Expand video')} icon={ExpandLess} onClick={expand} />}
      {mode !== 'closed' && (
        <DockButton label={t('Close video dock')} icon={Close} onClick={() => setMode('closed')} />
      )}
    </>
  );

  // Closing removes the body and with it the player, but the title bar remains. Minimizing keeps
  // the body mounted.
  return (
    <FloatingDock
      dockId={RACE_VIDEOS_DOCK_ID}
      label={t('Race Videos')}
      data-testid="race-videos-dock"
      data-size={large ? 'large' : 'small'}
      data-detached={detached}
      data-mode={mode}
      position={{ x, y }}
      attachedTo={detached ? undefined : 'bottom'}
      onDrop={changeLayout}
      // Below the menus and dialogs that are opened from the dock.
      sx={{ width, maxHeight, overflowY: 'auto', zIndex: (theme) => theme.zIndex.drawer + 3 }}
    >
      <Box ref={contentRef} sx={{ flexShrink: 0 }}>
        <DockTitleBar id="race-videos-drag-handle" buttons={buttons}>
          {isOpen ? (
            <>
              <interfaceIcons.camera fontSize="small" />
              <Typography variant="body2" sx={{ fontWeight: 700 }}>
                {t('Race Videos')}
              </Typography>
            </>
          ) : (
            <Button
              className="draggable-cancel"
              size="small"
              color="inherit"
              startIcon={<interfaceIcons.camera />}
              onClick={expand}
              sx={{ textTransform: 'none', fontWeight: 700 }}
            >
              {t('Race Videos')}
              {cameras.length > 0 && ` (${cameras.length})`}
            </Button>
          )}
        </DockTitleBar>
        {mode !== 'closed' && <DockBody cameras={cameras} />}
      </Box>
    </FloatingDock>
  );
}

function DockBody({ cameras }: { cameras: VistrelCamera[] }) {
  const { t } = useTranslation();
  const { error, load, initialLoading } = useEventCameraInventory();
  const { eventToken, source, cameraId, mode, visit, watch, sessionFor } = useRaceVideos();
  const checkpoints = useCheckpointOptions(eventToken);
  // The chosen camera can disappear from the list, for example after it is removed from the event.
  // It then gets a disabled entry, because a select needs an option that matches its value, and a
  // notice replaces the player.
  const isListed = cameras.some(({ id }) => id === cameraId);
  // A minimized body is hidden with CSS instead of being unmounted, so the panel keeps its state
  // and is told to suspend itself.
  const suspended = mode !== 'open';
  // The panel's key joins the camera and the visit, so choosing another camera or opening another
  // moment mounts a new panel. Its session comes from the provider and outlives that. If the
  // chosen camera isn't listed, the notice distinguishes between a first load that is still under
  // way and a camera that isn't assigned.
  return (
    <Stack spacing={1} sx={{ p: 1.25, display: suspended ? 'none' : undefined }}>
      <TextField
        select
        size="small"
        label={t('Camera')}
        value={cameraId}
        onChange={(event) => watch(event.target.value)}
      >
        {cameraId && !isListed && (
          <MenuItem disabled value={cameraId}>
            {t('Camera unavailable')}
          </MenuItem>
        )}
        {cameras.map(({ id, name, assignment }) => (
          <MenuItem key={id} value={id}>
            {[name, checkpointNameOf(assignment, checkpoints)].filter(Boolean).join(' · ')}
          </MenuItem>
        ))}
      </TextField>
      <VistrelErrorNotice error={error} onRetry={load} />
      {isListed && (
        <LazyScreen>
          <VistrelCameraPanel
            key={`${cameraId}:${visit}`}
            eventToken={eventToken}
            cameraId={cameraId}
            source={source}
            suspended={suspended}
            session={sessionFor(cameraId)}
          />
        </LazyScreen>
      )}
      {!isListed && cameraId && (
        <Alert severity="info">{t(initialLoading ? 'Loading cameras…' : NOT_ASSIGNED)}</Alert>
      )}
    </Stack>
  );
}
