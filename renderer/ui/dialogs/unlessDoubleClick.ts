/**
 * Wraps the `onClose` of a dialog that a click opens. The second click of a double click lands outside the new dialog,
 * and must not close it.
 */
export function unlessDoubleClick(close: () => void) {
  return (event: object): void => {
    const isSecondClick = 'detail' in event && event.detail === 2;
    if (!isSecondClick) close();
  };
}
