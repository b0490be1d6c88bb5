/*
 * Draws the controls of a device card: a main button, a switch for processing passings and a menu
 * of further actions. Which button and which entries appear is decided by mainAction and
 * deviceMenuActions; the code here only turns their answers into elements. Nothing is sent to a
 * device from here: each click goes to the DeviceHandlers of the parent, which must update the
 * device for a change to show. The only local state is which menu is open and where it is
 * anchored.
 */
import type { SvgIconComponent } from '@mui/icons-material';
import DeleteSweepOutlined from '@mui/icons-material/DeleteSweepOutlined';
import FastRewindOutlined from '@mui/icons-material/FastRewindOutlined';
import LinkOffOutlined from '@mui/icons-material/LinkOffOutlined';
import LinkOutlined from '@mui/icons-material/LinkOutlined';
import MoreVert from '@mui/icons-material/MoreVert';
import PlayArrow from '@mui/icons-material/PlayArrow';
import PowerOffOutlined from '@mui/icons-material/PowerOffOutlined';
import ScheduleOutlined from '@mui/icons-material/ScheduleOutlined';
import SettingsOutlined from '@mui/icons-material/SettingsOutlined';
import Stop from '@mui/icons-material/Stop';
import TerminalOutlined from '@mui/icons-material/TerminalOutlined';
import Button from '@mui/material/Button';
import Divider from '@mui/material/Divider';
import FormControlLabel from '@mui/material/FormControlLabel';
import IconButton from '@mui/material/IconButton';
import ListItemIcon from '@mui/material/ListItemIcon';
import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import Switch from '@mui/material/Switch';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { isDesktopApp } from '../../data/runMode';
import { FEIBOT_MODEL, isDeviceConfigPending, isFileDevice } from '../../domain/rules/deviceRecord';
import type { EventDevice } from '../provider/devicesState';
import { deviceMenuActions, mainAction, type DeviceMenuAction } from './deviceCardModel';

/**
 * Commands are plain strings such as START or STOP_READER_1, while menu actions come from the
 * closed set DeviceMenuAction.
 */
export interface DeviceHandlers {
  onCommand(device: EventDevice, command: string): void;
  onToggleProcessing(device: EventDevice): void;
  onMenuAction(device: EventDevice, action: DeviceMenuAction): void;
}

interface Props {
  device: EventDevice;
  handlers: DeviceHandlers;
}

/**
 * The Record type demands an entry for each DeviceMenuAction, so adding an action without a label
 * and an icon does not compile. The labels are translation keys.
 */
const MENU_ENTRIES: Record<DeviceMenuAction, { label: string; Icon: SvgIconComponent }> = {
  configure: { label: 'Configure', Icon: SettingsOutlined },
  connect: { label: 'Connect', Icon: LinkOutlined },
  disconnect: { label: 'Disconnect', Icon: PowerOffOutlined },
  sync: { label: 'Sync_clock', Icon: ScheduleOutlined },
  rewind: { label: 'Rewind', Icon: FastRewindOutlined },
  remove: { label: 'Remove from race', Icon: LinkOffOutlined },
  purge: { label: 'Purge passings', Icon: DeleteSweepOutlined },
  spy: { label: 'Device Spy', Icon: TerminalOutlined },
};

/** For devices that contain two readers. */
const UNIT_COMMANDS = {
  start: {
    START_READER_1: 'Start reader 1',
    START_READER_2: 'Start reader 2',
    START_BOTH_READERS: 'Start both readers',
  },
  stop: {
    STOP_READER_1: 'Stop reader 1',
    STOP_READER_2: 'Stop reader 2',
    STOP_BOTH_READERS: 'Stop both readers',
  },
};

export function DeviceActions(props: Props) {
  return (
    <>
      <MainButton {...props} />
      <ProcessSwitch {...props} />
      <MoreMenu {...props} />
    </>
  );
}

/**
 * Shows nothing, a Configure button, or a Start or Stop button, depending on mainAction. Configure
 * takes the same route as the menu entry of that name, through onMenuAction.
 */
function MainButton({ device, handlers }: Props) {
  const { t } = useTranslation();
  // The entries of the open menu. They do not change while the menu is open, even if the reader's state changes.
  const [units, setUnits] = useState<{ anchor: HTMLElement; mode: 'start' | 'stop' } | null>(null);
  const action = mainAction(device, isDesktopApp);
  // This return has to stay below the hooks, because React needs the same hooks to run at each
  // render, including those where the device has no main action.
  if (action === null) return null;
  if (action === 'configure') {
    return (
      <Button
        size="small"
        variant="contained"
        color="warning"
        sx={{ color: 'warning.contrastText' }}
        startIcon={<SettingsOutlined />}
        onClick={() => handlers.onMenuAction(device, action)}
      >
        {t('Configure')}
      </Button>
    );
  }

  const isStop = action === 'stop';
  // A Feibot device needs a choice of reader first, so the press only opens the menu. For the
  // other models the command goes out at once. Pressing Stop on a Feibot offers STOP_READER_1,
  // STOP_READER_2 and STOP_BOTH_READERS, and the chosen key itself is the command.
  const press = (anchor: HTMLElement) => {
    if (device.device_model === FEIBOT_MODEL) setUnits({ anchor, mode: action });
    else handlers.onCommand(device, isStop ? 'STOP' : 'START');
  };
  const choose = (command: string) => {
    setUnits(null);
    handlers.onCommand(device, command);
  };
  return (
    <>
      <Button
        size="small"
        variant={isStop ? 'outlined' : 'contained'}
        color={isStop ? 'warning' : 'success'}
        sx={{ color: isStop ? 'warning.main' : 'success.contrastText' }}
        startIcon={isStop ? <Stop /> : <PlayArrow />}
        onClick={(event) => press(event.currentTarget)}
      >
        {t(isStop ? 'Stop' : 'devices.start')}
      </Button>
      {units && (
        <Menu open anchorEl={units.anchor} onClose={() => setUnits(null)}>
          {Object.entries(UNIT_COMMANDS[units.mode]).map(([command, label]) => (
            <MenuItem key={command} onClick={() => choose(command)}>
              {t(label)}
            </MenuItem>
          ))}
        </Menu>
      )}
    </>
  );
}

/**
 * Shows the switch only if process_passings is a boolean. A missing value gets a labelled dash
 * instead, because an unchecked switch would claim that processing is off.
 */
function ProcessSwitch({ device, handlers }: Props) {
  const { t } = useTranslation();
  const isPending = isDeviceConfigPending(device);
  // The switch is controlled: a click only calls the handler, and the thumb moves once the device
  // record carries the new value. It is locked while the configuration is pending, for backup
  // files and for devices marked isOptimistic.
  const control =
    typeof device.process_passings === 'boolean' ? (
      <Switch
        size="small"
        checked={device.process_passings}
        disabled={isPending || isFileDevice(device) || device.isOptimistic}
        onChange={() => handlers.onToggleProcessing(device)}
      />
    ) : (
      <Typography role="img" aria-label={t('Processing state unavailable')}>
        —
      </Typography>
    );
  // The tooltip is attached to the label around the switch, so it can also explain why the switch
  // is disabled; a disabled input does not report the pointer itself.
  return (
    <Tooltip describeChild title={t(isPending ? 'Complete device configuration first' : 'Process_passings')}>
      <FormControlLabel
        control={control}
        label={t('Process')}
        labelPlacement="top"
        slotProps={{ typography: { variant: 'caption', sx: { color: 'text.secondary' } } }}
        sx={{ m: 0 }}
      />
    </Tooltip>
  );
}

function MoreMenu({ device, handlers }: Props) {
  const { t } = useTranslation();
  // The anchor doubles as the open flag: null means closed.
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  // Builds one menu entry. Choosing it closes the menu before the handler runs, so the menu is not
  // left open over whatever the handler shows.
  const entry = (action: DeviceMenuAction) => {
    const { label, Icon } = MENU_ENTRIES[action];
    const choose = () => {
      setAnchor(null);
      handlers.onMenuAction(device, action);
    };
    return (
      <MenuItem key={action} onClick={choose}>
        <ListItemIcon>
          <Icon fontSize="small" />
        </ListItemIcon>
        {t(label)}
      </MenuItem>
    );
  };
  // The span is there for the tooltip, since a disabled button fires no pointer events. Dividers
  // and entries are flattened into one list because the MUI Menu expects items as direct children,
  // not fragments. A divider precedes each group but the first, so three groups get two dividers.
  // The numeric divider keys cannot clash with the action names used as keys for the entries.
  return (
    <>
      <Tooltip describeChild title={t('More')}>
        <span>
          <IconButton
            aria-label={t('More')}
            aria-haspopup="menu"
            disabled={device.isOptimistic}
            onClick={(event) => setAnchor(event.currentTarget)}
          >
            <MoreVert />
          </IconButton>
        </span>
      </Tooltip>
      <Menu open={anchor !== null} anchorEl={anchor} onClose={() => setAnchor(null)}>
        {deviceMenuActions(device, isDesktopApp).flatMap((group, index) => [
          index > 0 && <Divider key={index} />,
          ...group.map(entry),
        ])}
      </Menu>
    </>
  );
}
