/*
 * Slides a panel in from the right edge for the selected participant and decides how wide it is.
 * The width comes from the drag in progress or else from the preferred width, and `measureDrawer`
 * combines it with the viewport to give the limits and the layout mode. The content is a separate
 * chunk, loaded after the first screen or when it is first rendered.
 */
import Box from '@mui/material/Box';
import Slide from '@mui/material/Slide';
import { useTheme } from '@mui/material/styles';
import { lazy, useEffect, useState, useSyncExternalStore } from 'react';
import { useTranslation } from 'react-i18next';
import { DockInteractionProvider } from '../../domain/stores/dockInteraction';
import { afterFirstScreen } from '../../ui/afterFirstScreen';
import { useCssLength } from '../../ui/docks/useCssLength';
import { LazyScreen } from '../../ui/LazyScreen';
import { layout } from '../../ui/theme/layout';
import { DrawerResizeHandle } from './DrawerResizeHandle';
import { measureDrawer } from './participantDrawerModel';
import { useParticipantDrawer } from './ParticipantDrawerProvider';
import { useFocusWhileShown } from './useFocusWhileShown';

const loadContent = async () => ({
  default: (await import('./ParticipantDrawerContent')).ParticipantDrawerContent,
});
const ParticipantDrawerContent = lazy(loadContent);

export function ParticipantDrawer({ eventToken }: { eventToken: string }) {
  const { t } = useTranslation();
  const theme = useTheme();
  const { drawerOpen, participant, participantToken, preferredWidth, ...drawer } = useParticipantDrawer();
  // Set only while the handle is dragged. Null means that the preferred width applies.
  const [draggedWidth, setDraggedWidth] = useState<number | null>(null);
  // Rerenders when the window width changes, so the measures follow the window.
  const viewportWidth = useSyncExternalStore(subscribeToResize, () => window.innerWidth);
  const measures = measureDrawer(draggedWidth ?? preferredWidth, viewportWidth, theme.breakpoints.values.xl);
  const { width, minWidth, maxWidth, isResizable, layoutMode } = measures;
  const panel = useFocusWhileShown(participantToken);
  // Publishes the width only when the drawer is open, resizable and not being dragged, and 0
  // otherwise. The variable therefore does not change with each pointer move.
  useCssLength(
    '--tvk-participant-drawer-width',
    drawerOpen && isResizable && draggedWidth === null ? width : 0,
  );

  // Load the code early, so that the first participant opens quickly.
  useEffect(() => afterFirstScreen(() => void loadContent().catch(() => {})), []);

  return (
    <Slide in={drawerOpen} direction="left" mountOnEnter unmountOnExit>
      <Box
        ref={panel}
        component="aside"
        aria-label={t('Participant')}
        tabIndex={-1}
        onKeyDown={(event) => {
          // A control inside the drawer can keep Escape for itself by calling `preventDefault`.
          if (event.key === 'Escape' && !event.defaultPrevented) drawer.requestClose();
        }}
        // The width changes with every pointer move. With `sx`, each change would create a new CSS class.
        style={{ width }}
        sx={{
          position: 'fixed',
          top: layout.headerHeight,
          bottom: layout.footerHeight,
          right: 0,
          // Above the side menus, but below all dialogs.
          zIndex: 1201,
          boxSizing: 'border-box',
          bgcolor: 'custom.drawerBackground',
          borderLeft: 1,
          borderColor: 'divider',
          boxShadow: 16,
          outline: 'none',
        }}
      >
        {isResizable && (
          <DrawerResizeHandle
            width={width}
            minWidth={minWidth}
            maxWidth={maxWidth}
            onResize={setDraggedWidth}
            onResizeEnd={(finalWidth) => {
              // Ends the temporary width and stores the final one in the same handler. If the
              // dragged width stayed set, it would keep overriding the preferred width.
              setDraggedWidth(null);
              drawer.setPreferredWidth(finalWidth);
            }}
          />
        )}
        {participantToken && (
          <DockInteractionProvider>
            <LazyScreen>
              <ParticipantDrawerContent
                key={`${eventToken}:${participantToken}`}
                eventToken={eventToken}
                participantToken={participantToken}
                participantPreview={participant}
                layoutMode={layoutMode}
              />
            </LazyScreen>
          </DockInteractionProvider>
        )}
      </Box>
    </Slide>
  );
}

function subscribeToResize(listener: () => void): () => void {
  // The same function reference must be removed again, or listeners would pile up.
  window.addEventListener('resize', listener);
  return () => window.removeEventListener('resize', listener);
}
