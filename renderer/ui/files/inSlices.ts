const SLICE_MS = 30;
const ITEMS_BETWEEN_CHECKS = 256;
const MAX_ITEMS_PER_SORT = 2000;

/** Lets the window handle events and render. Uses a message, because timers are delayed while the window is hidden. */
export function yieldToWindow(): Promise<void> {
  return new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(null);
  });
}

/** Processes a long list in short slices, so that the window stays responsive. */
export async function forEachInSlices<Item>(
  items: readonly Item[],
  work: (item: Item, index: number) => void,
): Promise<void> {
  let begin = performance.now();
  for (let index = 0; index < items.length; index += 1) {
    work(items[index] as Item, index);
    if (index % ITEMS_BETWEEN_CHECKS === 0 && performance.now() - begin > SLICE_MS) {
      await yieldToWindow();
      begin = performance.now();
    }
  }
}

/** Sorts a long list in short slices and merges them. `sort` must be stable. */
export async function sortInSlices<Item>(
  items: readonly Item[],
  sort: (part: readonly Item[]) => readonly Item[],
): Promise<readonly Item[]> {
  if (items.length <= MAX_ITEMS_PER_SORT) {
    await yieldToWindow();
    return sort(items);
  }
  const middle = Math.ceil(items.length / 2);
  const first = await sortInSlices(items.slice(0, middle), sort);
  const second = await sortInSlices(items.slice(middle), sort);
  const joined: Item[] = [];
  let [fromFirst, fromSecond] = [0, 0];
  await forEachInSlices(items, () => {
    const [a, b] = [first[fromFirst], second[fromSecond]];
    const isFirstNext = a !== undefined && (b === undefined || sort([a, b])[0] === a);
    joined.push(isFirstNext ? a : b!);
    if (isFirstNext) fromFirst += 1;
    else fromSecond += 1;
  });
  return joined;
}
