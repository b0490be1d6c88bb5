import Close from '@mui/icons-material/CloseRounded';
import ExpandLess from '@mui/icons-material/ExpandLessRounded';
import ExpandMore from '@mui/icons-material/ExpandMoreRounded';
import Help from '@mui/icons-material/HelpOutlineOutlined';
import Pause from '@mui/icons-material/PauseRounded';
import Play from '@mui/icons-material/PlayArrowRounded';
import Button from '@mui/material/Button';
import IconButton from '@mui/material/IconButton';
import Stack from '@mui/material/Stack';
import Tooltip, { type TooltipProps } from '@mui/material/Tooltip';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { settings } from '../../settings';
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog';
import type { Point } from '../../ui/dialogs/manualDrag';
import { clampDockPosition } from '../../ui/docks/dockPlacement';
import { DockButton, DockTitleBar } from '../../ui/docks/DockTitleBar';
import { FloatingDock } from '../../ui/docks/FloatingDock';
import { useWindowSize } from '../../ui/docks/useWindowSize';
import { HelpLinkTooltip } from '../../ui/HelpLinkTooltip';
import { DesktopOnlyNotice } from './DesktopOnlyNotice';
import { SimulationProgress, SimulationStatus } from './SimulationProgress';
import { SimulationSettings, SimulationSummary } from './SimulationSettings';
import { useSimulationDialog, type SimulationDialog } from './useSimulationDialog';

/** An area of at least this size always stays inside the window. */
const MIN_SIZE = { width: 360, height: 160 };
const MARGINS = { top: 8, right: 8, bottom: 8, left: 8 };

/** Floats above the workspace, so that the operator can watch the results of the simulation. */
export function RaceSimulationDialog({ eventToken }: { eventToken: string }) {
  const dialog = useSimulationDialog(eventToken);
  return dialog.isOpen && <SimulationPanel dialog={dialog} />;
}

function SimulationPanel({ dialog }: { dialog: SimulationDialog }) {
  const { t } = useTranslation();
  const window = useWindowSize();
  const [droppedAt, setDroppedAt] = useState<Point | null>(null);
  const [isHovered, setIsHovered] = useState(false);
  const { width } = MIN_SIZE;
  const position = clampDockPosition(
    droppedAt ?? { x: window.width - width - 32, y: 88 },
    MIN_SIZE,
    window,
    MARGINS,
  );

  return (
    <FloatingDock
      dockId="race-simulation"
      label={t('Race simulation')}
      position={position}
      onDrop={setDroppedAt}
      onHoverChange={setIsHovered}
      sx={{
        width,
        maxHeight: window.height - position.y - MARGINS.bottom,
        '& > *': { opacity: dialog.collapsed || isHovered ? 1 : 0.9 },
      }}
    >
      <DockTitleBar buttons={<TitleButtons dialog={dialog} />}>
        <SimulationStatus />
      </DockTitleBar>
      <Stack spacing={1.5} sx={{ p: 1.5, pt: 0.5, overflow: 'hidden auto' }}>
        <SimulationProgress />
        {dialog.collapsed ? (
          <SimulationSummary dialog={dialog} />
        ) : (
          <>
            <SimulationSettings dialog={dialog} />
            <RunButtons dialog={dialog} />
          </>
        )}
      </Stack>
      <RealPassingsQuestion dialog={dialog} />
      {!dialog.isAvailable && isHovered && <DesktopOnlyNotice onClose={dialog.close} />}
    </FloatingDock>
  );
}

const QUESTIONS = {
  start: {
    title: 'Simulate in a race with real passings?',
    description:
      'Simulated passings change the results of real participants. Real passings in the selected races: {{count}}',
    acceptLabel: 'Simulate',
  },
  reset: {
    title: 'Delete real passings too?',
    description: 'The simulated races also have real passings, which are deleted too: {{count}}',
    acceptLabel: 'Reset',
  },
};

function RealPassingsQuestion({ dialog: { question, confirm, dismiss } }: { dialog: SimulationDialog }) {
  const { t } = useTranslation();
  if (!question) return null;
  const { title, description, acceptLabel } = QUESTIONS[question.step];
  return (
    <ConfirmationDialog
      open
      title={t(title)}
      description={t(description, { count: question.realPassings })}
      acceptLabel={acceptLabel}
      handleAccept={confirm}
      handleClose={dismiss}
    />
  );
}

/** The tooltip of the help button must not cover the panel when it opens. */
const besidePanel: Partial<TooltipProps> = {
  placement: 'left-start',
  slotProps: {
    popper: { modifiers: [{ name: 'offset', options: { offset: [0, MIN_SIZE.width - 100] } }] },
  },
  // Gives the pointer time to reach the link in the tooltip.
  leaveDelay: 500,
};

function TitleButtons({
  dialog: { collapsed, setCollapsed, isUnderWay, close },
}: {
  dialog: SimulationDialog;
}) {
  const { t } = useTranslation();
  return (
    <>
      <HelpLinkTooltip
        describeChild
        {...besidePanel}
        tooltipContent={t(
          'Simulate passings for the selected races. Adjust the participant subset, simulation speed and missing reads %. You can pause/cancel the simulation anytime.',
        )}
        tooltipLink={`${settings.helpUrl}/race-simulation`}
        tooltipLinkText={t('Learn more')}
      >
        <IconButton size="small" aria-label={t('Get Help')}>
          <Help sx={{ fontSize: 18 }} />
        </IconButton>
      </HelpLinkTooltip>
      <DockButton
        label={collapsed ? t('Expand') : t('Collapse')}
        icon={collapsed ? ExpandMore : ExpandLess}
        onClick={() => setCollapsed(!collapsed)}
      />
      <Tooltip describeChild title={isUnderWay ? t('Finish or cancel the simulation to close') : t('Close')}>
        <span>
          <IconButton size="small" aria-label={t('Close')} disabled={isUnderWay} onClick={close}>
            <Close sx={{ fontSize: 18 }} />
          </IconButton>
        </span>
      </Tooltip>
    </>
  );
}

const START = { label: 'simulation.start', icon: <Play /> };
const MAIN_ACTIONS = {
  idle: START,
  cancelled: START,
  failed: START,
  running: { label: 'Pause', icon: <Pause /> },
  paused: { label: 'Resume', icon: <Play /> },
  completed: { label: 'Close', icon: <Close /> },
};

function RunButtons({ dialog }: { dialog: SimulationDialog }) {
  const { t } = useTranslation();
  const { status, isResetting } = dialog;
  const { label, icon } = MAIN_ACTIONS[status];
  const lacksRaces = dialog.selectedRaces.length === 0 && status !== 'completed';
  return (
    <Stack direction="row" spacing={1} sx={{ justifyContent: 'flex-end' }}>
      {status !== 'idle' && status !== 'running' && (
        <Tooltip
          describeChild
          title={t(
            'Resets this dialog, and deletes the passings, start times and statuses of the races that were simulated last.',
          )}
        >
          <span>
            <Button color="error" disabled={isResetting} onClick={() => void dialog.reset()}>
              {t('Reset')}
            </Button>
          </span>
        </Tooltip>
      )}
      {dialog.isUnderWay && <Button onClick={() => void dialog.cancel()}>{t('Cancel')}</Button>}
      <Button
        variant="contained"
        startIcon={icon}
        disabled={lacksRaces || isResetting}
        onClick={dialog.runMainAction}
      >
        {t(label)}
      </Button>
    </Stack>
  );
}
