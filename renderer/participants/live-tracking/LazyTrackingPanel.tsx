import { Suspense, type ComponentProps } from 'react';
import { lazyComponent } from '../../ui/lazyComponent';

const Panel = lazyComponent(() => import('./ParticipantLiveTrackingPanel'), 'ParticipantLiveTrackingPanel');

export function LazyTrackingPanel(props: ComponentProps<typeof Panel>) {
  return (
    <Suspense>
      <Panel {...props} />
    </Suspense>
  );
}
