import { act, cleanup, fireEvent, render, renderHook, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { useDockInteraction } from '../../domain/stores/dockInteraction';
import { clampDockPosition } from './dockPlacement';
import { DockTitleBar } from './DockTitleBar';
import { FloatingDock } from './FloatingDock';
import { useDimming } from './useDimming';

afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const margins = { top: 10, right: 10, bottom: 10, left: 10 };
const size = { width: 100, height: 100 };

function Dock({ attachedTo }: { attachedTo?: 'bottom' }) {
  const [kept, keep] = useState({ x: 50, y: 50 });
  const position = clampDockPosition(kept, size, { width: 300, height: 300 }, margins);
  return (
    <FloatingDock dockId="test" label="Dock" position={position} attachedTo={attachedTo} onDrop={keep}>
      <DockTitleBar buttons={<button>Close</button>}>Title</DockTitleBar>
    </FloatingDock>
  );
}

function drag(text: string, clientX: number, clientY: number): string {
  fireEvent.mouseDown(screen.getByText(text), { clientX: 0, clientY: 0 });
  fireEvent.mouseMove(window, { clientX, clientY });
  fireEvent.mouseUp(window);
  return screen.getByRole('region').style.transform;
}

test('a detached dock that is dropped outside the window moves back inside', () => {
  const { rerender } = render(<Dock />);
  expect(drag('Title', 20, 30)).toBe('translate3d(70px, 80px, 0)');
  expect(drag('Close', 20, 30)).toBe('translate3d(70px, 80px, 0)');
  expect(drag('Title', 900, -900)).toBe('translate3d(190px, 10px, 0)');
  expect(drag('Title', 900, -900)).toBe('translate3d(190px, 10px, 0)');
  rerender(<Dock attachedTo="bottom" />);
  expect(drag('Title', -50, 50)).toBe('translate3d(190px, 10px, 0)');
});

test('a drag ends if the dock is removed', () => {
  const interaction = renderHook(useDockInteraction).result;
  const { unmount } = render(<Dock />);
  fireEvent.mouseDown(screen.getByText('Title'));
  expect(interaction.current.activeDockIds).toEqual(['test']);
  unmount();
  expect(interaction.current.isDragging).toBe(false);
});

test('a dock is dimmed two seconds after the pointer has left it', () => {
  vi.useFakeTimers();
  const { result, rerender } = renderHook(useDimming, { initialProps: true });
  act(() => void vi.advanceTimersByTime(2000));
  expect(result.current).toBe(true);
  rerender(false);
  rerender(true);
  act(() => void vi.advanceTimersByTime(1999));
  expect(result.current).toBe(false);
});
