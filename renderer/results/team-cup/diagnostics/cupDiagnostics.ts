import { createCupCorrelation } from './cupCorrelation';

/** The page has only one record. */
export const cupDiagnostics = {
  isOn: false,
  recorder: createCupCorrelation(),
  /** The flow of each response. */
  flowIds: new WeakMap<object, string>(),
  lastFlow: 0,
};

/** Support enables the diagnostics in the browser's console to find the origin of a wrong figure in a cup. */
const diagnosticsApi = {
  enable() {
    Object.assign(cupDiagnostics, {
      isOn: true,
      recorder: createCupCorrelation({ enabled: true }),
      flowIds: new WeakMap(),
    });
    return { enabled: true };
  },
  disable() {
    cupDiagnostics.isOn = false;
    return cupDiagnostics.recorder.snapshot();
  },
  snapshot: () => cupDiagnostics.recorder.snapshot(),
};

declare global {
  interface Window {
    __tvkCupDiag: typeof diagnosticsApi;
  }
}

window.__tvkCupDiag = diagnosticsApi;
