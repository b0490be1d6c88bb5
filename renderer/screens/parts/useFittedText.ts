import { useLayoutEffect, useRef } from 'react';

const SMALLEST_SCALE = 0.65;

/** For an element of one line: a text that is too long for it is written smaller before it is cut. */
export function useFittedText<Element extends HTMLElement>(text: string, isOn = true) {
  const ref = useRef<Element>(null);
  useLayoutEffect(() => {
    const element = ref.current;
    if (!element || !isOn) return;

    const fit = () => {
      element.style.fontSize = '';
      const { clientWidth, scrollWidth } = element;
      if (scrollWidth <= clientWidth) return;
      const scale = Math.max(SMALLEST_SCALE, (clientWidth - 2) / scrollWidth);
      element.style.fontSize = `${parseFloat(getComputedStyle(element).fontSize) * scale}px`;
    };
    fit();
    const listening = new AbortController();
    window.addEventListener('resize', fit, listening);
    // A font is fetched when one of its letters is first needed.
    document.fonts?.addEventListener('loadingdone', fit, listening);
    return () => listening.abort();
  }, [text, isOn]);
  return ref;
}
