import { createCupCorrelation } from './cupCorrelation';

/** One record for the whole page. */
export const cupDiagnostics = {
  isOn: false,
  recorder: createCupCorrelation(),
  /** By answer. */
  flowIds: new WeakMap<object, string>(),
  lastFlow: 0,
};

/** Support switches it on in the browser's console, to trace a wrong figure in a cup to where it arose. */
const cupSwitch = {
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
    __tvkCupDiag: typeof cupSwitch;
  }
}

window.__tvkCupDiag = cupSwitch;
