import { Suspense, type ComponentProps } from 'react';
import { lazyPart } from '../../ui/lazyPart';

const Panel = lazyPart(() => import('./ParticipantLiveTrackingPanel'), 'ParticipantLiveTrackingPanel');

/** Loads the map's code only when a panel is shown. */
export function LazyTrackingPanel(props: ComponentProps<typeof Panel>) {
  return (
    <Suspense>
      <Panel {...props} />
    </Suspense>
  );
}
