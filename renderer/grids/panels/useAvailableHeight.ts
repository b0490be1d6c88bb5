import { useCallback, useEffect, useRef, useState, type RefCallback } from 'react';

interface AvailableHeightOptions {
  minHeight?: number;
  bottomOffset?: number;
}

/** The height from the top of the element to the bottom of the window. */
export function useAvailableHeight({ minHeight = 0, bottomOffset = 0 }: AvailableHeightOptions = {}) {
  const [height, setHeight] = useState(minHeight);
  const element = useRef<HTMLElement | null>(null);

  const measure = useCallback(() => {
    if (!element.current) return;
    const { top } = element.current.getBoundingClientRect();
    const margin = parseFloat(getComputedStyle(element.current).marginBottom) || 0;
    const available = Math.max(minHeight, Math.floor(window.innerHeight - top - margin - bottomOffset));
    setHeight((before) => (Math.abs(available - before) > 1 ? available : before));
  }, [minHeight, bottomOffset]);

  const ref = useCallback<RefCallback<HTMLElement>>(
    (attached) => {
      element.current = attached;
      if (!attached) return;
      const firstFrame = requestAnimationFrame(measure);
      const sizes = new ResizeObserver(measure);
      sizes.observe(attached);
      if (attached.parentElement) sizes.observe(attached.parentElement);
      return () => {
        cancelAnimationFrame(firstFrame);
        sizes.disconnect();
        element.current = null;
      };
    },
    [measure],
  );

  useEffect(() => {
    window.addEventListener('resize', measure);
    return () => window.removeEventListener('resize', measure);
  }, [measure]);

  return { ref, height };
}
