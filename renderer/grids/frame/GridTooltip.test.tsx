import { fireEvent, render, screen } from '@testing-library/react';
import { useRef } from 'react';
import { expect, it } from 'vitest';
import { GridTooltip } from './GridTooltip';

function Grid() {
  const root = useRef<HTMLDivElement>(null);
  return (
    <div ref={root}>
      <div className="ag-header-cell">
        <span className="tvk-ellipsis" title="Checkpoint">
          Checkpoint
        </span>
      </div>
      <div className="ag-cell">
        <span className="tvk-ellipsis">Half way</span>
      </div>
      <GridTooltip rootRef={root} />
    </div>
  );
}

it('shows the full text of cells that are cut off, but not of headers', () => {
  render(<Grid />);
  for (const text of ['Half way', 'Checkpoint']) {
    Object.defineProperty(screen.getByText(text), 'scrollWidth', { value: 200 });
  }
  fireEvent.mouseOver(screen.getByText('Half way'));
  expect(screen.getByRole('tooltip').textContent).toBe('Half way');
  fireEvent.mouseOver(screen.getByText('Checkpoint'));
  expect(screen.queryByRole('tooltip')).toBeNull();
});
