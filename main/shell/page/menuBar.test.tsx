import { fireEvent } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { MenuBar } from './menuBar';

it('sends key presses to an open menu, not to the focused field', () => {
  const post = vi.fn();
  new MenuBar(post).menu = [
    { label: '&File', items: [{ label: '&Open' }, 'separator', { label: '&Close' }] },
    { label: 'Help', items: [{ label: 'Learn More' }] },
  ];
  const field = document.body.appendChild(document.createElement('input'));
  field.focus();
  const press = (key: string) => fireEvent.keyDown(document.activeElement!, { key });
  const openMenu = () => {
    press('Alt');
    fireEvent.keyUp(field, { key: 'Alt' });
  };

  openMenu();
  // True means that the key reaches the field.
  expect(press('c')).toBe(true);
  expect(document.querySelector('tvk-menu')).toBeNull();
  expect(post).not.toHaveBeenCalled();

  openMenu();
  expect(press('f')).toBe(false);
  expect(press('c')).toBe(false);
  expect(post).toHaveBeenLastCalledWith({ type: 'menu-item', menu: 0, item: 2 });
  expect(press('c')).toBe(true);

  openMenu();
  press('ArrowDown');
  press('ArrowUp');
  const { activeElement } = document.querySelector('tvk-menu')!.shadowRoot!;
  expect(activeElement!.textContent).toBe('Learn More');
  press('Escape');
  expect(document.activeElement).toBe(field);
});
