import { useLayoutEffect, useRef } from 'react';

const MIN_SCALE = 0.65;
/** If the text would have to be smaller than this, less important text beside it makes room first. */
const COMFORTABLE_SCALE = 0.8;

/**
 * Reduces the font size of a one-line element until its text fits. If it does not fit at the smallest size, the text is
 * cut off.
 */
export function useFittedText<Element extends HTMLElement>(text: string, minScale = MIN_SCALE) {
  const ref = useRef<Element>(null);
  useLayoutEffect(() => {
    const element = ref.current;
    if (!element) return;

    const fit = () => {
      element.style.fontSize = '';
      element.classList.remove('needs-room');
      let scale = fittingScale(element);
      if (scale < Math.max(COMFORTABLE_SCALE, minScale)) {
        element.classList.add('needs-room');
        scale = fittingScale(element);
      }
      if (scale === 1 || minScale === 1) return;
      const size = parseFloat(getComputedStyle(element).fontSize);
      element.style.fontSize = `${size * Math.max(minScale, scale)}px`;
    };
    fit();
    // The font size also changes with the number of rows. Fitting itself changes sizes, so it waits for the next frame
    // to avoid a loop.
    const observer = new ResizeObserver(() => requestAnimationFrame(fit));
    observer.observe(element.parentElement!);
    // Browsers load a font only when one of its characters appears.
    document.fonts?.addEventListener('loadingdone', fit);
    return () => {
      observer.disconnect();
      document.fonts?.removeEventListener('loadingdone', fit);
    };
  }, [text, minScale]);
  return ref;
}

const fittingScale = ({ clientWidth, scrollWidth }: HTMLElement) =>
  scrollWidth <= clientWidth ? 1 : (clientWidth - 2) / scrollWidth;
