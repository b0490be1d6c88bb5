/** For a dialog's `onClose`: the second click of a double click falls beside the dialog that the first one opened. */
export function unlessDoubleClick(close: () => void) {
  return (event: object): void => {
    const isSecondClick = 'detail' in event && event.detail === 2;
    if (!isSecondClick) close();
  };
}
