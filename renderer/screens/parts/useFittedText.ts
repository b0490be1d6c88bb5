import { useLayoutEffect, useRef } from 'react';

const SMALLEST_SCALE = 0.65;
/** Below it a text first takes the room of what is only a detail beside it. */
const COMFORTABLE_SCALE = 0.8;

/** For an element of one line: a text that is too long for it is written smaller before it is cut. */
export function useFittedText<Element extends HTMLElement>(text: string, smallestScale = SMALLEST_SCALE) {
  const ref = useRef<Element>(null);
  useLayoutEffect(() => {
    const element = ref.current;
    if (!element) return;

    const fit = () => {
      element.style.fontSize = '';
      element.classList.remove('needs-room');
      let scale = fittingScale(element);
      if (scale < Math.max(COMFORTABLE_SCALE, smallestScale)) {
        element.classList.add('needs-room');
        scale = fittingScale(element);
      }
      if (scale === 1 || smallestScale === 1) return;
      const size = parseFloat(getComputedStyle(element).fontSize);
      element.style.fontSize = `${size * Math.max(smallestScale, scale)}px`;
    };
    fit();
    // The type around it also grows and shrinks with the number of rows. What a fit itself moves is seen in the next frame.
    const observer = new ResizeObserver(() => requestAnimationFrame(fit));
    observer.observe(element.parentElement!);
    // A font is fetched when one of its letters is first needed.
    document.fonts?.addEventListener('loadingdone', fit);
    return () => {
      observer.disconnect();
      document.fonts?.removeEventListener('loadingdone', fit);
    };
  }, [text, smallestScale]);
  return ref;
}

const fittingScale = ({ clientWidth, scrollWidth }: HTMLElement) =>
  scrollWidth <= clientWidth ? 1 : (clientWidth - 2) / scrollWidth;
