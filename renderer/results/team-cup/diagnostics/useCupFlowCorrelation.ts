import { useEffect, type RefObject } from 'react';
import { desktopBridge } from '../../../data/desktopBridge';
import { parseJsonObject } from '../../../data/mutationResults';
import type { TeamCupState } from '../../../domain/results/teamCupStandings';
import type { CupFlowInfo } from './cupCorrelation';
import { cupDiagnostics } from './cupDiagnostics';

type StateResponse = { getTeamCupState?: unknown };

interface StateQuery {
  getCurrentResult(): { data?: unknown; loading: boolean };
}

/** Records what each response contains when it arrives, when the view selects it, and when it is on screen. */
export function useCupFlowCorrelation(
  query: StateQuery,
  response: StateResponse | undefined,
  state: TeamCupState | null,
  root: RefObject<HTMLElement | null>,
): void {
  useEffect(() => {
    if (!cupDiagnostics.isOn) return;
    const { data, loading } = query.getCurrentResult();
    if (!response || data !== response || loading) {
      cupDiagnostics.recorder.props(null, { at: Date.now() });
      return;
    }
    const id = flowOf(response);
    cupDiagnostics.recorder.props(id, summarizeTeamCupStateForDiagnostics(state));
    root.current?.setAttribute('data-tvk-cup-flow', id);
    const frame = requestAnimationFrame(() => recordScreen(id, root.current));
    return () => cancelAnimationFrame(frame);
  }, [query, response, state, root]);
}

function flowOf(response: StateResponse): string {
  const { flowIds, recorder } = cupDiagnostics;
  const known = flowIds.get(response);
  if (known) return known;

  cupDiagnostics.lastFlow += 1;
  const id = `cup-flow-${cupDiagnostics.lastFlow}`;
  flowIds.set(response, id);
  recorder.response(id, summarizeTeamCupStateForDiagnostics(response.getTeamCupState));
  return id;
}

function summarizeTeamCupStateForDiagnostics(given: unknown): CupFlowInfo {
  const { results, availableTeams, eligibility, classifiedTeams } =
    parseJsonObject<Partial<TeamCupState>>(given) ?? {};
  return {
    at: Date.now(),
    rows: results?.rows.length,
    available: availableTeams?.length,
    eligible: eligibility?.filter(({ isEligible }) => isEligible).length,
    classified: classifiedTeams?.filter(({ isEligible }) => isEligible).length,
    // Cups that score by position store negative points, which the screen shows without the sign.
    firstPoints: results?.rows.slice(0, 3).map(({ points }) => Math.abs(points)),
  };
}

function recordScreen(id: string, root: HTMLElement | null): void {
  const { isOn, recorder } = cupDiagnostics;
  if (!isOn) return;
  if (root?.getAttribute('data-tvk-cup-flow') !== id) {
    recorder.dom(null, { at: Date.now() });
    return;
  }
  recorder.dom(id, summarizeScreen(root));
  const incident = { kind: 'tt-cup-correlation', fatal: false, details: recorder.snapshot() };
  desktopBridge?.reportDiagnosticEvent(incident).catch(() => null);
}

function summarizeScreen(root: HTMLElement): CupFlowInfo {
  const tabText = root.querySelector('[data-tvk-cup-count="classified"]')?.textContent ?? '';
  // The row elements are not in display order in the DOM.
  const indexOf = (row: Element) => Number(row.getAttribute('row-index'));
  const rows = [...root.querySelectorAll('[role="row"][row-index]')].sort((a, b) => indexOf(a) - indexOf(b));
  const isLaidOut = root.getClientRects().length > 0 && getComputedStyle(root).visibility !== 'hidden';
  return {
    at: Date.now(),
    visible: isLaidOut && document.visibilityState === 'visible',
    classified: numberIn(/\((\d+)\)/.exec(tabText)?.[1]),
    rows: rows.length,
    firstPoints: rows.slice(0, 3).map((row) => numberIn(row.querySelector('[col-id="points"]')?.textContent)),
  };
}

function numberIn(text: string | null | undefined): number | null {
  const digits = (text ?? '').replace('−', '-').replace(/[^\d.-]/g, '');
  return digits === '' ? null : Number(digits);
}
