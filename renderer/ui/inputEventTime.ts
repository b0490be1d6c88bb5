/** Returns when the operator pressed a key or button. A busy page may handle the event much later. */
export function inputEventTime(event: { timeStamp: number }): Date {
  const age = performance.now() - event.timeStamp;
  return new Date(Date.now() - Math.max(0, age));
}
