/*
 * Draws a floating console with the traffic of one device. `useSpyConsole` supplies the lines and
 * the recording state, while this code handles placement, minimizing and rendering. Minimizing
 * only cuts the view to the last two lines; the hook keeps running, and expanding shows its full
 * list again.
 */
import Close from '@mui/icons-material/Close';
import TerminalOutlined from '@mui/icons-material/TerminalOutlined';
import UnfoldLess from '@mui/icons-material/UnfoldLess';
import UnfoldMore from '@mui/icons-material/UnfoldMore';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { clampDockPosition } from '../../ui/docks/dockPlacement';
import { DockButton, DockTitleBar } from '../../ui/docks/DockTitleBar';
import { FloatingDock } from '../../ui/docks/FloatingDock';
import { useWindowSize } from '../../ui/docks/useWindowSize';
import { useSpyConsole, type SpyLine } from './useSpyConsole';

const WIDTH = 720;
/** The title bar cannot be dragged off the screen. */
const TITLE_SIZE = { width: WIDTH, height: 56 };
const NO_MARGINS = { top: 0, right: 0, bottom: 0, left: 0 };
/**
 * Larger blocks mean fewer elements but more text to replace for each new line.
 */
const LINES_PER_BLOCK = 100;

interface DeviceSpyWindowProps {
  deviceToken: string;
  label: string;
  onClose: () => void;
  onRecordingChange: (isRecording: boolean) => void;
}

/** Shows the raw traffic between the backend and one reader. */
export function DeviceSpyWindow({ deviceToken, label, onClose, onRecordingChange }: DeviceSpyWindowProps) {
  const { t } = useTranslation();
  // Bound to this mounted window. `DeviceSpyProvider` uses the device token as key, so another
  // device gets a new window with fresh state.
  const { lines, isRecording, clear, toggleRecording } = useSpyConsole(deviceToken, label, onRecordingChange);
  const [isMinimized, setIsMinimized] = useState(false);
  const windowSize = useWindowSize();
  // Starts 32 pixels from the right edge: a screen 1600 wide gives x = 1600 - 720 - 32 = 848. A
  // resize leaves this stored value alone; only the copy passed to the dock is clamped again on
  // each render.
  const [position, setPosition] = useState({ x: windowSize.width - WIDTH - 32, y: 88 });

  const buttons = (
    <>
      <DockButton
        label={t(isMinimized ? 'Expand' : 'Minimize')}
        icon={isMinimized ? UnfoldMore : UnfoldLess}
        onClick={() => setIsMinimized(!isMinimized)}
      />
      <Button size="small" onClick={clear}>
        {t('Clear')}
      </Button>
      <Button size="small" color={isRecording ? 'error' : 'primary'} onClick={() => void toggleRecording()}>
        {t(isRecording ? 'Stop' : 'Record')}
      </Button>
      <DockButton label={t('Close')} icon={Close} onClick={onClose} />
    </>
  );
  return (
    <FloatingDock
      dockId="device-spy"
      label={t('Device Spy')}
      position={clampDockPosition(position, TITLE_SIZE, windowSize, NO_MARGINS)}
      onDrop={setPosition}
      sx={{ width: WIDTH, maxWidth: '100vw', '&:not(:hover) > *': { opacity: 0.95 } }}
    >
      <DockTitleBar buttons={buttons}>
        <TerminalOutlined />
        <Box sx={{ minWidth: 0 }}>
          <Typography sx={{ fontWeight: 700, lineHeight: 1.3 }}>{t('Device Spy')}</Typography>
          <Typography variant="caption" component="div" noWrap sx={{ color: 'text.secondary' }}>
            {label}
          </Typography>
        </Box>
      </DockTitleBar>
      <SpyConsole lines={isMinimized ? lines.slice(-2) : lines} height={isMinimized ? 72 : 420} />
    </FloatingDock>
  );
}

function SpyConsole({ lines, height }: { lines: readonly SpyLine[]; height: number }) {
  const { t } = useTranslation();
  const area = useRef<HTMLDivElement>(null);
  // Scrolls to the newest line before the browser paints, which avoids a visible jump. The effect
  // depends on the identity of `lines`; while minimized, `slice` makes a new array on each render
  // of the window, so it runs each time.
  useLayoutEffect(() => {
    area.current!.scrollTop = area.current!.scrollHeight;
  }, [lines]);

  // Lines are rendered in blocks. New lines change only the first and the last block, which keeps rendering fast.
  const blocks = new Map<number, string>();
  for (const { id, text } of lines) {
    const block = Math.floor(id / LINES_PER_BLOCK);
    blocks.set(block, `${blocks.get(block) ?? ''}${text}\n`);
  }
  return (
    <Box
      ref={area}
      role="log"
      aria-live="off"
      tabIndex={0}
      sx={{
        height,
        boxSizing: 'border-box',
        p: 1,
        overflowY: 'auto',
        bgcolor: '#0b0d10',
        color: '#d7dde5',
        font: '12px/1.5 monospace',
        whiteSpace: 'pre-wrap',
        overflowWrap: 'anywhere',
        userSelect: 'text',
      }}
    >
      {lines.length === 0 && t('Waiting for device traffic...')}
      {[...blocks].map(([block, text]) => (
        <div key={block}>{text}</div>
      ))}
    </Box>
  );
}
