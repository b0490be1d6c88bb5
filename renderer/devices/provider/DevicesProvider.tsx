/*
 * Owns the device list of one event and shares it through a context. The list loader, the passing
 * statistics and the cloud status hook all receive the reducer's `dispatch`, and `mergeDevices`
 * turns the resulting state into the rows that consumers see. Those rows also feed the
 * diagnostics, the published reader addresses and the decision whether statistics are needed.
 * Devices that the operator adds or removes change the rows at once, and the list is then polled
 * until the backend agrees or the time is up.
 */
import { skipToken, useApolloClient, useQuery } from '@apollo/client/react';
import {
  createContext,
  useContext,
  useEffect,
  useMemo,
  useReducer,
  type Dispatch,
  type ReactNode,
} from 'react';
import {
  DisconnectLocalDevicesDocument,
  GetDevicesPassingsStatisticsByEventDocument,
} from '../../data/generated/graphql';
import { mergeRendererContext } from '../../data/incidents';
import { isDesktopApp } from '../../data/runMode';
import { addressesOfSameNamedReaders, DRELIX_MODEL } from '../../domain/rules/deviceRecord';
import { useIsDockDragging } from '../../domain/stores/dockInteraction';
import { readerAddresses, type ReaderAddresses } from '../../domain/stores/readerAddresses';
import { useDeferredSnapshot } from '../../domain/stores/useDeferredSnapshot';
import { TAB_TYPE } from '../../tabs/tabTypes';
import { useUiState } from '../../tabs/uiState';
import {
  devicesReducer,
  INITIAL_DEVICES_STATE,
  mergeDevices,
  type DevicesAction,
  type DevicesState,
  type EventDevice,
} from './devicesState';
import { useDeviceList } from './useDeviceList';
import { useDrelixStatus } from './useDrelixStatus';

const STATISTICS_POLL_MS = 5000;
const OPTIMISTIC_POLL_MS = 3000;
const OPTIMISTIC_TIMEOUT_MS = 30_000;
const DEVICES_IN_DIAGNOSTICS = 20;

interface Devices {
  devices: readonly EventDevice[];
  loadingDevices: boolean;
  initialLoadingDevices: boolean;
  refreshingDevices: boolean;
  /** Whether the list could not be loaded and no earlier list is available. */
  devicesUnavailable: boolean;
  /** Reloads the list. If this fails, the old list is kept. */
  getEventDevices: () => Promise<unknown>;
  /** Shows a new device before the backend's list contains it. */
  addOptimisticCloudDevice: (device: EventDevice) => void;
  addOptimisticRemovedCloudDevice: (deviceToken: string) => void;
}

/**
 * The null default lets `useDevices` detect that no provider surrounds it.
 */
const DevicesContext = createContext<Devices | null>(null);

/** While the operator drags a dock, the returned list does not change. */
export function useDevices(): Devices {
  const context = useContext(DevicesContext);
  if (!context) throw new Error('useDevices must be used within a DevicesProvider');
  const devices = useDeferredSnapshot(context.devices, 0, { pause: useIsDockDragging() });
  // Only the list is held back during a drag. The loading flags are passed on immediately.
  return { ...context, devices };
}

/** Disconnects the event's readers when it unmounts. */
export function DevicesProvider({ event_token, children }: { event_token: string; children: ReactNode }) {
  const [state, dispatch] = useReducer(devicesReducer, INITIAL_DEVICES_STATE);
  const { read, resolved, devicesInfo, devicesPassings, optimisticDevices, optimisticRemovedDevices } = state;
  // Depends on these four fields and not on the whole state, so the start of a reload keeps the
  // same array and does not rerun the effects below.
  const devices = useMemo(
    () => mergeDevices({ devicesInfo, devicesPassings, optimisticDevices, optimisticRemovedDevices }),
    [devicesInfo, devicesPassings, optimisticDevices, optimisticRemovedDevices],
  );
  const getEventDevices = useDeviceList(event_token, dispatch);
  usePassingsStatistics(event_token, devices.length > 0, dispatch);
  useDrelixStatus(event_token, devices, dispatch);
  usePollUntilListed(state, getEventDevices);
  useDisconnectOnLeaving(event_token);
  useEffect(() => mergeRendererContext({ devices: diagnosticsOf(devices) }), [devices]);
  usePublishedAddresses(devices);

  // `resolved` stays true after the first successful list. A later reload therefore counts as
  // refreshing, and its failure does not make the devices unavailable.
  const value = useMemo(
    (): Devices => ({
      devices,
      loadingDevices: read === 'loading',
      initialLoadingDevices: read === 'loading' && !resolved,
      refreshingDevices: read === 'loading' && resolved,
      devicesUnavailable: read === 'failed' && !resolved,
      getEventDevices,
      addOptimisticCloudDevice: (row) => {
        const device = { ...row, isOptimistic: true, optimisticStartedAt: Date.now() };
        // Dispatched before the reload, so the row is visible while the request runs. A response
        // that does not contain the device yet leaves the row in place.
        dispatch({ type: 'ADD_OPTIMISTIC_DEVICE', device });
        void getEventDevices();
      },
      addOptimisticRemovedCloudDevice: (device_token) => {
        const mark = { device_token, optimisticStartedAt: Date.now() };
        dispatch({ type: 'ADD_OPTIMISTIC_REMOVED_DEVICE', mark });
        void getEventDevices();
      },
    }),
    [devices, read, resolved, getEventDevices],
  );
  return <DevicesContext value={value}>{children}</DevicesContext>;
}

function usePassingsStatistics(event_token: string, hasDevices: boolean, dispatch: Dispatch<DevicesAction>) {
  // The statistics are polled only while the device list is the active tab.
  const isShown = useUiState(({ activeTabs, activeTabIndex }) =>
    activeTabs.some((tab) => tab.tabIndex === activeTabIndex && tab.tabType === TAB_TYPE.DEVICES_LIST),
  );
  const { data } = useQuery(
    GetDevicesPassingsStatisticsByEventDocument,
    isShown && hasDevices
      ? { variables: { event_token }, fetchPolicy: 'no-cache', pollInterval: STATISTICS_POLL_MS }
      : skipToken,
  );
  const statistics = data?.getDevicesPassingsStatisticsByEvent;
  useEffect(() => {
    // A skipped query has no data. The check then keeps the last counts in the state instead of
    // clearing them.
    if (statistics) dispatch({ type: 'SET_DEVICES_PASSINGS', statistics });
  }, [statistics, dispatch]);
}

/** Reloads the list until it contains all added devices and no removed devices. */
function usePollUntilListed(state: DevicesState, reload: () => Promise<unknown>) {
  const marks = [...state.optimisticDevices, ...state.optimisticRemovedDevices];
  // Is 0 when nothing is pending, which turns the polling off.
  const newest = Math.max(0, ...marks.map((mark) => mark.optimisticStartedAt));
  // The newest mark sets the deadline for all of them. If a second device is added 20 seconds
  // after the first, the timer restarts and polling can go on for another 30 seconds.
  useEffect(() => {
    if (newest === 0) return;
    const timer = setInterval(() => {
      // Only the polling ends here. The marks stay in the state until a later list settles them.
      if (Date.now() - newest > OPTIMISTIC_TIMEOUT_MS) clearInterval(timer);
      else void reload();
    }, OPTIMISTIC_POLL_MS);
    return () => clearInterval(timer);
  }, [newest, reload]);
}

function useDisconnectOnLeaving(event_token: string) {
  const client = useApolloClient();
  useEffect(() => {
    if (!isDesktopApp) return;
    // The cleanup also runs when the event changes, and it still holds the token of the event
    // being left.
    return () => {
      client.mutate({ mutation: DisconnectLocalDevicesDocument, variables: { event_token } }).catch(() => {});
    };
  }, [client, event_token]);
}

function usePublishedAddresses(devices: readonly EventDevice[]) {
  // Converted to a string, so that the grids rebuild their columns only if an address changes.
  const addresses = useMemo(() => JSON.stringify(addressesOfSameNamedReaders(devices)), [devices]);
  useEffect(() => readerAddresses.setSnapshot(JSON.parse(addresses) as ReaderAddresses), [addresses]);
}

/**
 * The counts cover all devices, but the summary is cut: 50 devices give a count of 50 and 20
 * entries.
 */
function diagnosticsOf(devices: readonly EventDevice[]) {
  return {
    count: devices.length,
    drelixCount: devices.filter((device) => device.device_model === DRELIX_MODEL).length,
    summary: devices.slice(0, DEVICES_IN_DIAGNOSTICS).map((device) => ({
      model: device.device_model ?? null,
      interface: device.device_interface ?? null,
      status: device.device_status ?? null,
    })),
  };
}
