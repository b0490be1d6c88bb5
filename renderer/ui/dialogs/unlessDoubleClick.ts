/**
 * For a dialog that opens on a click. The second click of a double-click is outside the new dialog and must not close
 * it.
 */
export function unlessDoubleClick(close: () => void) {
  return (event: object): void => {
    const isSecondClick = 'detail' in event && event.detail === 2;
    if (!isSecondClick) close();
  };
}
