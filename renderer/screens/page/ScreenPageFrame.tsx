import { Suspense, useEffect, useRef, type ReactNode } from 'react';
import brandLogoImage from '../../../assets/brandLogoImage.png';

interface ScreenPageFrameProps {
  /** The lock form, or a falsy value while the page is unlocked. */
  lock: ReactNode;
  children: ReactNode;
}

/** Fills the window with a screen. While the page is locked, the screen keeps running, but it is blurred and inert. */
export function ScreenPageFrame({ lock, children }: ScreenPageFrameProps) {
  const content = useRef<HTMLDivElement>(null);
  const isLocked = Boolean(lock);
  useEffect(() => {
    if (!isLocked) content.current?.querySelector('input')?.focus();
  }, [isLocked]);

  return (
    <>
      <div ref={content} className="screen-content" inert={isLocked}>
        <Suspense fallback={<ScreenMessage>Loading screen...</ScreenMessage>}>{children}</Suspense>
      </div>
      {lock}
    </>
  );
}

/** Shown instead of a screen. */
export function ScreenMessage({ children }: { children: ReactNode }) {
  return (
    <div className="screen-message" role="status">
      <img src={brandLogoImage} alt="" />
      {children}
    </div>
  );
}
