import { createCupCorrelation } from './cupCorrelation';

/** All team cups on the page share one record. */
export const cupDiagnostics = {
  isOn: false,
  recorder: createCupCorrelation(),
  /** The id of each response. */
  flowIds: new WeakMap<object, string>(),
  lastFlow: 0,
};

/**
 * Support can enable these diagnostics in the browser's console. They show at which stage a wrong number appears in a
 * cup.
 */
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
