import ChevronRight from '@mui/icons-material/ChevronRightRounded';
import OpenInNew from '@mui/icons-material/OpenInNewRounded';
import PushPin from '@mui/icons-material/PushPinOutlined';
import Schedule from '@mui/icons-material/ScheduleRounded';
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { Suspense, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { isSpecificRace } from '../../../domain/rules/raceRecord';
import { useEventRaces } from '../../../domain/stores/useEventData';
import { useWidgetState } from '../../../tabs/useWidgetState';
import { DockButton, DockTitleBar } from '../../../ui/docks/DockTitleBar';
import { FloatingDock } from '../../../ui/docks/FloatingDock';
import { useDimming } from '../../../ui/docks/useDimming';
import { useMeasuredSize } from '../../../ui/docks/useMeasuredSize';
import { useWindowSize } from '../../../ui/docks/useWindowSize';
import { lazyComponent } from '../../../ui/lazyComponent';
import {
  CLOCKS_MARGINS,
  CLOCKS_TAB,
  CLOCKS_WIDTH,
  DEFAULT_CLOCKS_LAYOUT,
  placeClocksDock,
} from './raceClocksDockModel';

const RaceClockList = lazyComponent(() => import('./RaceClockList'), 'RaceClockList');

const ambientLook = { bgcolor: 'transparent', borderColor: 'transparent', boxShadow: 'none' };

export function RaceClocksDock({ eventToken }: { eventToken: string }) {
  const { t } = useTranslation();
  const { races: eventRaces, loading } = useEventRaces(eventToken);
  const races = eventRaces.filter((race) => isSpecificRace(race) && race.process_passings);
  const [layout, keep] = useWidgetState('racesClocksDockGlobal', DEFAULT_CLOCKS_LAYOUT);
  const [measured, contentRef] = useMeasuredSize({ width: CLOCKS_WIDTH, height: 240 });
  const window = useWindowSize();
  const [isHovered, setIsHovered] = useState(false);
  const { collapsed, detached } = layout;
  const ambient = useDimming(!collapsed && !isHovered);
  const position = placeClocksDock(layout, measured.height, races.length, window);

  return (
    <FloatingDock
      dockId="races-clocks-dock"
      label={t('Race clocks')}
      position={position}
      attachedTo={detached ? undefined : 'right'}
      onDrop={(detachedPosition) => keep({ detachedPosition })}
      onHoverChange={setIsHovered}
      sx={{
        width: collapsed ? CLOCKS_TAB.width : CLOCKS_WIDTH,
        transition: 'background-color 200ms',
        ...(ambient && ambientLook),
      }}
    >
      {collapsed ? (
        <Tooltip title={t('Show race clocks')} placement="left">
          <ButtonBase
            onClick={() => keep({ collapsed: false, attachedTop: position.y })}
            sx={{ height: CLOCKS_TAB.height - 2, bgcolor: 'custom.accent' }}
          >
            <Schedule sx={{ fontSize: 18 }} />
          </ButtonBase>
        </Tooltip>
      ) : (
        <Box
          ref={contentRef}
          sx={{
            display: 'flex',
            flexDirection: 'column',
            maxHeight: window.height - CLOCKS_MARGINS.top - CLOCKS_MARGINS.bottom,
          }}
        >
          <DockTitleBar
            sx={{
              opacity: ambient ? 0 : 1,
              transition: 'opacity 200ms',
              '&:has(:focus-visible)': { opacity: 1 },
            }}
            buttons={
              <>
                {detached ? (
                  <DockButton
                    label={t('Attach to side')}
                    icon={PushPin}
                    onClick={() => keep({ detached: false, attachedTop: position.y })}
                  />
                ) : (
                  <DockButton label={t('Detach')} icon={OpenInNew} onClick={() => keep({ detached: true })} />
                )}
                <DockButton
                  label={t('Collapse')}
                  icon={ChevronRight}
                  onClick={() => keep({ collapsed: true, detached: false })}
                />
              </>
            }
          >
            <Typography variant="body2" noWrap sx={{ fontWeight: 700 }}>
              {t('Race clocks')}
            </Typography>
          </DockTitleBar>
          <Suspense>
            <RaceClockList eventToken={eventToken} races={races} loading={loading} ambient={ambient} />
          </Suspense>
        </Box>
      )}
    </FloatingDock>
  );
}
