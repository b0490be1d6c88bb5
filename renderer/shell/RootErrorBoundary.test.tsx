import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { failureTexts } from './failureTexts';
import { RootErrorBoundary } from './RootErrorBoundary';

const bridge = vi.hoisted(() => ({
  reportDiagnosticEvent: vi.fn(async () => 'INC-7'),
  saveDiagnosticReport: vi.fn(async () => null),
}));
vi.mock('../data/desktopBridge', () => ({ desktopBridge: bridge }));

afterEach(cleanup);

function Broken(): never {
  throw new Error('no theme');
}

it('shows an incident code and recovery actions if the page fails to render', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  render(
    <RootErrorBoundary>
      <Broken />
    </RootErrorBoundary>,
  );
  expect(await screen.findByText('Incident code: INC-7')).toBeTruthy();
  expect(bridge.reportDiagnosticEvent).toHaveBeenCalledWith(
    expect.objectContaining({ kind: 'page-root-error', fatal: true }),
  );
  await userEvent.click(screen.getByRole('button', { name: 'Save report' }));
  expect(bridge.saveDiagnosticReport).toHaveBeenCalledWith('INC-7');

  bridge.saveDiagnosticReport.mockRejectedValueOnce(new Error('disk full'));
  await userEvent.click(screen.getByRole('button', { name: 'Save report' }));
  expect(await screen.findByText('The report could not be saved: disk full')).toBeTruthy();
});

it.each([
  ['pt-BR', 'Salvar relatório'],
  ['es-419', 'Guardar informe'],
  ['fr', 'Save report'],
  [undefined, 'Save report'],
])("shows its texts in the browser's language if it is supported (%s): %s", (language, save) => {
  expect(failureTexts(language).save).toBe(save);
});
