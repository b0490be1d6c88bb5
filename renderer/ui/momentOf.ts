/** When the operator pressed the key or button: the page may have been busy and hear of it late. */
export function momentOf(event: { timeStamp: number }): Date {
  const age = performance.now() - event.timeStamp;
  return new Date(Date.now() - Math.max(0, age));
}
