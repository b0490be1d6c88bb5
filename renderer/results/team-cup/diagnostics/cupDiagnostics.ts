import { createCupCorrelation } from './cupCorrelation';

/** The diagnostics of all team cups on the page. */
export const cupDiagnostics = {
  isOn: false,
  recorder: createCupCorrelation(),
  /** Maps each response to its ID. */
  flowIds: new WeakMap<object, string>(),
  lastFlow: 0,
};

/**
 * Support can enable these diagnostics in the browser's console. If a cup shows a wrong number, they reveal at which
 * stage the number became wrong.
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
