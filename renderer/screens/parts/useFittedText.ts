import { useLayoutEffect, useRef } from 'react';

const MIN_SCALE = 0.65;
/** Below this scale, less important text beside the element is reduced first. */
const COMFORTABLE_SCALE = 0.8;

/**
 * Reduces the font size of a one-line element until its text fits. Cuts off text that does not fit at the smallest
 * size.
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
    // The font size also changes with the number of rows. `fit` itself changes sizes, so it runs in the next frame to
    // avoid a loop.
    const observer = new ResizeObserver(() => requestAnimationFrame(fit));
    observer.observe(element.parentElement!);
    // The browser loads a font only when a text needs it. The width of the text then changes.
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
