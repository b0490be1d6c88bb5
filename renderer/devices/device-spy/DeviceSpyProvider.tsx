/*
 * Lets descendants open the Device Spy through `useDeviceSpy` and shows one device at a time. A
 * request takes effect at once unless a different device is being recorded; then it waits in
 * `next` until the operator confirms or cancels. The window reports its recording state back here,
 * which decides the path a request takes.
 */
import { createContext, Suspense, useContext, useMemo, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog';
import { lazyComponent } from '../../ui/lazyComponent';
import type { EventDevice } from '../provider/devicesState';

const DeviceSpyWindow = lazyComponent(() => import('./DeviceSpyWindow'), 'DeviceSpyWindow');

const DeviceSpyContext = createContext<{ openDeviceSpy: (device: EventDevice) => void } | null>(null);

export function useDeviceSpy() {
  const spy = useContext(DeviceSpyContext);
  if (!spy) throw new Error('useDeviceSpy must be used within a DeviceSpyProvider');
  return spy;
}

/**
 * `||` lets a blank name fall through to the model and then to the token.
 */
const labelOf = (device: EventDevice) =>
  device.device_name?.trim() || device.device_model?.trim() || device.device_token;

/** The Device Spy stays open when the operator changes tabs. */
export function DeviceSpyProvider({ children }: { children: ReactNode }) {
  const { t } = useTranslation();
  const [deviceSpyDevice, setDeviceSpyDevice] = useState<EventDevice | null>(null);
  const [isRecording, setIsRecording] = useState(false);
  /** The device to show after the operator agrees to stop the current recording. */
  const [next, setNext] = useState<EventDevice | null>(null);

  // Clearing `next` as well removes the confirmation once the switch is accepted or the window is
  // closed. Null closes the window.
  function spyOn(device: EventDevice | null) {
    setNext(null);
    setDeviceSpyDevice(device);
  }

  // Memoized so that a change of `next` alone does not re-render the context's consumers.
  const spy = useMemo(
    () => ({
      // While A is recorded, a request for B is stored in `next`, but a request for A goes
      // straight through: its token, and so the window's key, is unchanged, and the window is not
      // remounted.
      openDeviceSpy: (device: EventDevice) =>
        isRecording && deviceSpyDevice?.device_token !== device.device_token
          ? setNext(device)
          : spyOn(device),
    }),
    [isRecording, deviceSpyDevice],
  );
  return (
    <DeviceSpyContext value={spy}>
      {children}
      <Suspense>
        {deviceSpyDevice && (
          <DeviceSpyWindow
            key={deviceSpyDevice.device_token}
            deviceToken={deviceSpyDevice.device_token}
            label={labelOf(deviceSpyDevice)}
            onClose={() => spyOn(null)}
            onRecordingChange={setIsRecording}
          />
        )}
      </Suspense>
      {deviceSpyDevice && next && (
        <ConfirmationDialog
          open
          title={t('Switch Device Spy session?')}
          description={t(
            'Recording is active for {{currentDevice}}. Switching Device Spy will stop the current recording and move the live console to {{nextDevice}}.',
            { currentDevice: labelOf(deviceSpyDevice), nextDevice: labelOf(next) },
          )}
          acceptLabel="Switch device"
          handleAccept={() => spyOn(next)}
          handleClose={() => setNext(null)}
        />
      )}
    </DeviceSpyContext>
  );
}
