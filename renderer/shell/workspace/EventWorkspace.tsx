/*
 * Wraps the main section of an open event in the providers that supply its data and shared state.
 * The token is taken from the credentials once and passed to the providers that load by event, so
 * they all work on the same one.
 */
import { EventDataProvider } from '../../data/event/EventDataProvider';
import { PassingsProvider } from '../../data/event/PassingsProvider';
import type { Credentials } from '../../data/reactiveVars';
import { RaceVideosProvider } from '../../devices/camera/RaceVideosProvider';
import { DeviceSpyProvider } from '../../devices/device-spy/DeviceSpyProvider';
import { DevicesProvider } from '../../devices/provider/DevicesProvider';
import { ParticipantDrawerProvider } from '../../participants/drawer/ParticipantDrawerProvider';
import { UnsavedParticipantChangesProvider } from '../../participants/participant-record/UnsavedParticipantChangesProvider';
import { MainSection } from './MainSection';

export function EventWorkspace({ credentials }: { credentials: Credentials }) {
  const { eventToken } = credentials;
  // A provider can use the contexts of those outside it but not of those inside, so check what
  // each one reads before changing the nesting. `MainSection` comes innermost and can reach them
  // all.
  return (
    <DevicesProvider event_token={eventToken}>
      <PassingsProvider event_token={eventToken}>
        <EventDataProvider event_token={eventToken}>
          <UnsavedParticipantChangesProvider>
            <ParticipantDrawerProvider>
              <RaceVideosProvider eventToken={eventToken}>
                <DeviceSpyProvider>
                  <MainSection credentials={credentials} />
                </DeviceSpyProvider>
              </RaceVideosProvider>
            </ParticipantDrawerProvider>
          </UnsavedParticipantChangesProvider>
        </EventDataProvider>
      </PassingsProvider>
    </DevicesProvider>
  );
}
