import { fireEvent, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { renderInPage } from '../../testing/renderInPage';
import { ChoiceField } from './ChoiceField';
import { ConfirmationDialog } from './ConfirmationDialog';
import { DraggableDialogPaper } from './DraggableDialogPaper';
import { FormDialog } from './FormDialog';

describe('draggable dock', () => {
  const onStart = vi.fn();
  const onStop = vi.fn();

  function renderDock(defaultPosition: { x: unknown; y: unknown }) {
    const options = { mode: 'manual', defaultPosition, onStart, onStop } as const;
    const { unmount } = renderInPage(
      <DraggableDialogPaper data-testid="dock" draggableProps={options}>
        <h2 id="draggable-dialog-title">
          Clocks<button className="draggable-cancel">close</button>
        </h2>
        <p>content</p>
      </DraggableDialogPaper>,
    );
    return unmount;
  }
  const transform = () => screen.getByTestId('dock').style.transform;
  const press = (text: string, button = 0) =>
    fireEvent.mouseDown(screen.getByText(text), { button, clientX: 100, clientY: 100 });

  beforeEach(() => vi.clearAllMocks());

  it('can be dragged only by its title', () => {
    renderDock({ x: 'abc', y: 40 });
    expect(transform()).toBe('translate3d(0px, 40px, 0)');

    press('close');
    press('content');
    press('Clocks', 2);
    expect(onStart).not.toHaveBeenCalled();

    press('Clocks');
    fireEvent.mouseMove(window, { clientX: 110, clientY: 95 });
    fireEvent.mouseMove(window, { clientX: 130, clientY: 90 });
    fireEvent.mouseUp(window, { clientX: 130, clientY: 90 });
    expect(transform()).toBe('translate3d(30px, 30px, 0)');
    const left = { x: 30, y: 30, deltaX: 30, deltaY: -10, lastX: 0, lastY: 40 };
    expect(onStop.mock.lastCall![1]).toMatchObject(left);
  });

  it('makes text selectable again if the dock is removed during a drag', () => {
    const unmount = renderDock({ x: 0, y: 0 });
    press('Clocks');
    expect(document.body.style.userSelect).toBe('none');
    unmount();
    expect(document.body.style.userSelect).toBe('');
    fireEvent.mouseUp(window);
    expect(onStop).not.toHaveBeenCalled();
  });
});

describe('confirmation dialog', () => {
  const handleClose = vi.fn();
  const handleAccept = vi.fn();
  const dialog = { open: true, title: 'Sure?', description: 'Really', handleClose, handleAccept };
  beforeEach(() => vi.clearAllMocks());

  it('cannot be accepted again while the action runs', async () => {
    renderInPage(<ConfirmationDialog {...dialog} isLoading />);
    expect(screen.getByRole<HTMLButtonElement>('button', { name: /Wait/ }).disabled).toBe(true);
    await userEvent.click(screen.getByRole('button', { name: 'Cancel' }));
    expect(handleClose).toHaveBeenCalledOnce();
  });

  it.each([
    [false, 1],
    [true, 0],
  ])(
    'ignores Escape only if disableBackdropClose is set: %s, closed %i times',
    async (disableBackdropClose, times) => {
      renderInPage(<ConfirmationDialog {...dialog} disableBackdropClose={disableBackdropClose} />);
      await userEvent.keyboard('{Escape}');
      expect(handleClose).toHaveBeenCalledTimes(times);
    },
  );

  it('stays open if the operator double-clicks the button that opens it', async () => {
    function Opener() {
      const [open, setOpen] = useState(false);
      return (
        <>
          <button onClick={() => setOpen(true)}>open</button>
          <ConfirmationDialog {...dialog} open={open} handleClose={() => setOpen(false)} />
        </>
      );
    }
    renderInPage(<Opener />);
    fireEvent.click(screen.getByText('open'), { detail: 1 });
    const beside = document.querySelector('.MuiDialog-container')!;
    fireEvent.mouseDown(beside);
    fireEvent.click(beside, { detail: 2 });
    expect(screen.getByRole('dialog')).toBeTruthy();

    fireEvent.mouseDown(beside);
    fireEvent.click(beside, { detail: 1 });
    await vi.waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  });
});

it.each(['{Enter}', 'a click'])(
  'keeps a form open if the operator presses Escape right after choosing an option: chosen by %s',
  async (way) => {
    const onClose = vi.fn();
    const options = [{ label: 'Trail run', value: 'TRAIL_RUN' }];
    renderInPage(
      <FormDialog open title="Race" width={500} onClose={onClose} onSubmit={vi.fn()}>
        <ChoiceField label="Sport" options={options} value={null} onChange={vi.fn()} />
      </FormDialog>,
    );
    await userEvent.click(screen.getByLabelText('Sport'));
    if (way === '{Enter}') await userEvent.keyboard(way);
    else await userEvent.click(screen.getByRole('option'));
    expect(screen.queryByRole('option')).toBeNull();
    await userEvent.keyboard('{Escape}');
    expect(onClose).not.toHaveBeenCalled();
    await userEvent.keyboard('{Escape}');
    expect(onClose).toHaveBeenCalledOnce();
  },
);
