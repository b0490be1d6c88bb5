import { lazy, Suspense, type ComponentProps } from 'react';

const Panel = lazy(async () => ({
  default: (await import('./ParticipantLiveTrackingPanel')).ParticipantLiveTrackingPanel,
}));

/** Loads the map's code only for a participant whose race can be followed. */
export function LazyTrackingPanel(props: ComponentProps<typeof Panel>) {
  return (
    <Suspense>
      <Panel {...props} />
    </Suspense>
  );
}
