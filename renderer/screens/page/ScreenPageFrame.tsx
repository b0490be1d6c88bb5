/*
 * Lays out a screen page: the content, a loading message while it suspends, and the lock on top.
 */
import { Suspense, useEffect, useRef, type ReactNode } from 'react';
import brandLogoImage from '../../../assets/brandLogoImage.png';

interface ScreenPageFrameProps {
  lock: ReactNode;
  children: ReactNode;
}

/** A locked screen keeps running, but it is blurred and does not respond to input. */
export function ScreenPageFrame({ lock, children }: ScreenPageFrameProps) {
  const content = useRef<HTMLDivElement>(null);
  const isLocked = Boolean(lock);
  useEffect(() => {
    // Inert content cannot take focus, so the first input is focused only once the lock is gone.
    // This lets a kiosk accept typing right after unlocking.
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

export function ScreenMessage({ children }: { children: ReactNode }) {
  return (
    <div className="screen-message" role="status">
      <img src={brandLogoImage} alt="" />
      {children}
    </div>
  );
}
