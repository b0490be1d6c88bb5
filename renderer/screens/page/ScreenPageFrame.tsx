import { Suspense, useEffect, useRef, type ReactNode } from 'react';
import brandLogoImage from '../../../assets/brandLogoImage.png';

interface ScreenPageFrameProps {
  /** The lock form, for as long as the page is locked. */
  lock: ReactNode;
  children: ReactNode;
}

/** A screen over the whole window. Behind a lock it runs on, blurred and out of reach. */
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

/** In place of a screen. */
export function ScreenMessage({ children }: { children: ReactNode }) {
  return (
    <div className="screen-message" role="status">
      <img src={brandLogoImage} alt="" />
      {children}
    </div>
  );
}
