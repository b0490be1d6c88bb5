/** What a response contains at one stage on its way to the screen. Missing numbers are null. */
export interface CupFlowInfo {
  at: number;
  rows?: number | null;
  available?: number | null;
  eligible?: number | null;
  classified?: number | null;
  firstPoints?: (number | null)[];
  visible?: boolean;
}

/** The stages of a response: as received, as selected for the view, and as shown on the page. */
type Stage = 'response' | 'props' | 'dom';
type Flow = Partial<Record<Stage, ReturnType<typeof sanitized>>>;

const finite = (value: number | null | undefined) => (Number.isFinite(value) ? (value as number) : null);

/** Keeps only numbers and flags, because support reports include this record. */
function sanitized({ at, rows, available, eligible, classified, firstPoints = [], visible }: CupFlowInfo) {
  return {
    at: finite(at),
    rows: finite(rows),
    available: finite(available),
    eligible: finite(eligible),
    classified: finite(classified),
    firstPoints: firstPoints.slice(0, 3).map(finite),
    visible: visible ?? null,
  };
}

/** If a response was not recorded, its later stages are only counted as unmatched. */
export function createCupCorrelation({ enabled = false, limit = 64 } = {}) {
  const counters = { response: 0, props: 0, dom: 0, unmatched: 0, evicted: 0 };
  const flows = new Map<string, Flow>();

  const recorderOf = (stage: Stage) => (id: string | null, info: CupFlowInfo) => {
    if (!enabled) return false;
    counters[stage] += 1;
    if (!id || !/^cup-flow-\d+$/.test(id) || (stage !== 'response' && !flows.has(id))) {
      counters.unmatched += 1;
      return false;
    }
    flows.set(id, { ...flows.get(id), [stage]: sanitized(info) });
    const [oldest = ''] = flows.keys();
    if (flows.size > Math.max(1, limit) && flows.delete(oldest)) counters.evicted += 1;
    return true;
  };

  return {
    response: recorderOf('response'),
    props: recorderOf('props'),
    dom: recorderOf('dom'),
    snapshot: () => ({
      enabled,
      counters: { ...counters },
      flows: [...flows].map(([id, flow]) => ({ id, ...flow })),
    }),
  };
}
