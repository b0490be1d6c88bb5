import { createContext, Suspense, useContext, useMemo, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog';
import { lazyPart } from '../../ui/lazyPart';
import type { EventDevice } from '../provider/devicesState';

const DeviceSpyWindow = lazyPart(() => import('./DeviceSpyWindow'), 'DeviceSpyWindow');

const DeviceSpyContext = createContext<{ openDeviceSpy: (device: EventDevice) => void } | null>(null);

export function useDeviceSpy() {
  const spy = useContext(DeviceSpyContext);
  if (!spy) throw new Error('useDeviceSpy must be used within a DeviceSpyProvider');
  return spy;
}

const labelOf = (device: EventDevice) =>
  device.device_name?.trim() || device.device_model?.trim() || device.device_token;

/** Provides the Device Spy, which stays open when the operator changes tabs. */
export function DeviceSpyProvider({ children }: { children: ReactNode }) {
  const { t } = useTranslation();
  const [spied, setSpied] = useState<EventDevice | null>(null);
  const [isRecording, setIsRecording] = useState(false);
  /** The device to show next. It is waiting until the operator agrees to stop the current recording. */
  const [next, setNext] = useState<EventDevice | null>(null);

  function spyOn(device: EventDevice | null) {
    setNext(null);
    setSpied(device);
  }

  const spy = useMemo(
    () => ({
      openDeviceSpy: (device: EventDevice) =>
        isRecording && spied?.device_token !== device.device_token ? setNext(device) : spyOn(device),
    }),
    [isRecording, spied],
  );
  return (
    <DeviceSpyContext value={spy}>
      {children}
      <Suspense>
        {spied && (
          <DeviceSpyWindow
            key={spied.device_token}
            deviceToken={spied.device_token}
            label={labelOf(spied)}
            onClose={() => spyOn(null)}
            onRecordingChange={setIsRecording}
          />
        )}
      </Suspense>
      {spied && next && (
        <ConfirmationDialog
          open
          title={t('Switch Device Spy session?')}
          description={t(
            'Recording is active for {{currentDevice}}. Switching Device Spy will stop the current recording and move the live console to {{nextDevice}}.',
            { currentDevice: labelOf(spied), nextDevice: labelOf(next) },
          )}
          acceptLabel="Switch device"
          handleAccept={() => spyOn(next)}
          handleClose={() => setNext(null)}
        />
      )}
    </DeviceSpyContext>
  );
}
