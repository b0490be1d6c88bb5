import { createCupCorrelation } from './cupCorrelation';

export const cupDiagnostics = {
  isOn: false,
  recorder: createCupCorrelation(),
  flowIds: new WeakMap<object, string>(),
  lastFlow: 0,
};

/** Support can enable these diagnostics in the browser's console, to find the stage at which a number became wrong. */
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
