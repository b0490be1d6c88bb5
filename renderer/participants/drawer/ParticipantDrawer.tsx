import Box from '@mui/material/Box';
import Slide from '@mui/material/Slide';
import { useTheme } from '@mui/material/styles';
import { lazy, memo, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { useTranslation } from 'react-i18next';
import { DockInteractionProvider } from '../../domain/stores/dockInteraction';
import { layout } from '../../shell/workspace/layout';
import { LazyScreen } from '../../shell/workspace/LazyScreen';
import { DrawerResizeHandle } from './DrawerResizeHandle';
import { measureDrawer } from './participantDrawerModel';
import { useParticipantDrawer } from './ParticipantDrawerProvider';

const ParticipantDrawerContent = memo(
  lazy(async () => ({ default: (await import('./ParticipantDrawerContent')).ParticipantDrawerContent })),
);

/** Shows one participant beside the workspace, which stays in use meanwhile. */
export function ParticipantDrawer({ eventToken }: { eventToken: string }) {
  const { t } = useTranslation();
  const theme = useTheme();
  const { drawerOpen, participant, participantToken, preferredWidth, ...drawer } = useParticipantDrawer();
  const [drawnWidth, setDrawnWidth] = useState<number | null>(null);
  const viewportWidth = useSyncExternalStore(subscribeToResize, () => window.innerWidth);
  const measures = measureDrawer(drawnWidth ?? preferredWidth, viewportWidth, theme.breakpoints.values.xl);
  const { width, minWidth, maxWidth, isResizable, layoutMode } = measures;
  const panel = useFocusWhileOpen(drawerOpen);

  return (
    <Slide in={drawerOpen} direction="left" mountOnEnter unmountOnExit>
      <Box
        ref={panel}
        component="aside"
        aria-label={t('Participant')}
        tabIndex={-1}
        onKeyDown={(event) => {
          if (event.key === 'Escape' && !event.defaultPrevented) drawer.requestClose();
        }}
        sx={{
          position: 'fixed',
          top: layout.headerHeight,
          bottom: layout.footerHeight,
          right: 0,
          // Above the side menus, below every dialog.
          zIndex: 1201,
          boxSizing: 'border-box',
          width,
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
            onResize={setDrawnWidth}
            onResizeEnd={(finalWidth) => {
              setDrawnWidth(null);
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
  window.addEventListener('resize', listener);
  return () => window.removeEventListener('resize', listener);
}

/** Gives the keyboard to the panel when it opens, and back to where it was when it closes. */
function useFocusWhileOpen(isOpen: boolean) {
  const panel = useRef<HTMLElement>(null);
  useEffect(() => {
    if (!isOpen) return undefined;
    const before = document.activeElement;
    const element = panel.current;
    element?.focus({ preventScroll: true });
    return () => {
      const hasFocus = element?.contains(document.activeElement) || document.activeElement === document.body;
      if (hasFocus && before instanceof HTMLElement) before.focus({ preventScroll: true });
    };
  }, [isOpen]);
  return panel;
}
