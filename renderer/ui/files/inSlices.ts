const SLICE_MS = 30;
const ITEMS_BETWEEN_LOOKS = 256;

/** Unlike a timer, a message is not delayed while the window is hidden. */
export function letWindowWork(): Promise<void> {
  return new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(null);
  });
}

/** Works through a long list so that the window draws and takes clicks in between. */
export async function forEachInSlices<Item>(
  items: readonly Item[],
  work: (item: Item, index: number) => void,
): Promise<void> {
  let begin = performance.now();
  for (let index = 0; index < items.length; index += 1) {
    work(items[index] as Item, index);
    if (index % ITEMS_BETWEEN_LOOKS === 0 && performance.now() - begin > SLICE_MS) {
      await letWindowWork();
      begin = performance.now();
    }
  }
}
