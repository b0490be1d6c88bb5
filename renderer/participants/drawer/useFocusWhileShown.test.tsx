/*
 * Clicks a button that disables itself and checks that the focus ends on the panel around it, not
 * on the page's body.
 */
import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, expect, it } from 'vitest';
import { useFocusWhileShown } from './useFocusWhileShown';

afterEach(cleanup);

/**
 * The `tabIndex` of -1 lets scripts focus the aside without adding it to the Tab order.
 */
function Panel() {
  const panel = useFocusWhileShown('a');
  const [isSaved, setIsSaved] = useState(false);
  return (
    <aside ref={panel} tabIndex={-1}>
      <button disabled={isSaved} onClick={() => setIsSaved(true)}>
        Save
      </button>
    </aside>
  );
}

it('keeps the focus in the panel if a click disables the clicked button', async () => {
  render(<Panel />);
  await userEvent.click(screen.getByRole('button'));
  // Polls because the focus may move only after the click has returned.
  await expect.poll(() => document.activeElement?.tagName).toBe('ASIDE');
});
