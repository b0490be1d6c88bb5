import { beforeEach, expect, it, vi } from 'vitest';
import { mergeRendererContext, pushRendererContext, reportRendererIncident } from './incidents';

const bridge = vi.hoisted(() => ({
  reportDiagnosticEvent: vi.fn(async (_event: { details?: Record<string, unknown> }) => 'INC-1'),
  updateDiagnosticContext: vi.fn(),
}));
vi.mock('./desktopBridge', () => ({ desktopBridge: bridge }));

beforeEach(() => {
  vi.clearAllMocks();
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

const reported = () => bridge.reportDiagnosticEvent.mock.lastCall![0].details!;

it('reports each error only once, even if several callers report it', async () => {
  const error = new TypeError('broken');
  expect(await reportRendererIncident('page-root-error', error)).toBe('INC-1');
  expect(await reportRendererIncident('renderer-window-error', error)).toBe('INC-1');
  expect(bridge.reportDiagnosticEvent).toHaveBeenCalledOnce();
  expect(reported().error).toMatchObject({ name: 'TypeError', message: 'broken' });
});

it('reports the current route with each error', async () => {
  await reportRendererIncident('x', 'just a text', { route: 'of the caller', line: 7 });
  expect(reported()).toMatchObject({ error: { value: 'just a text' }, route: location.pathname, line: 7 });

  const backendError: object = Object.assign(Object.create(null), { code: 4 });
  await reportRendererIncident('x', backendError);
  expect(reported().error).toEqual({ name: null, message: '[object Object]', stack: null, type: 'Object' });
});

it('sends changes of the context at most once per second', () => {
  pushRendererContext();
  mergeRendererContext({ network: 'on' });
  mergeRendererContext({ eventToken: 'e1' });
  vi.advanceTimersByTime(999);
  expect(bridge.updateDiagnosticContext).toHaveBeenCalledOnce();
  vi.advanceTimersByTime(1);
  expect(bridge.updateDiagnosticContext).toHaveBeenCalledTimes(2);
  expect(bridge.updateDiagnosticContext).toHaveBeenLastCalledWith(
    expect.objectContaining({ network: 'on', eventToken: 'e1', route: location.pathname }),
  );
});
