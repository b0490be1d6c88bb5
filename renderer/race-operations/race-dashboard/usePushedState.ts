/*
 * Receives the race states pushed to the desktop app and passes them through a buffer into React
 * state. The web build opens no subscription, so its pushed state stays null.
 */
import { skipToken, useSubscription } from '@apollo/client/react';
import { useCallback, useEffect, useState } from 'react';
import { RaceDashboardStateUpdatedDocument } from '../../data/generated/graphql';
import { isDesktopApp } from '../../data/runMode';
import type { RaceScope } from '../../domain/contracts/readModels';
import { LiveStateBuffer } from './LiveStateBuffer';
import { usableRaceDashboardState, type RaceDashboardState } from './raceDashboardModel';

export function usePushedState(scope: RaceScope, onMessage: () => void) {
  const [state, setState] = useState<RaceDashboardState | null>(null);
  // The lazy initializer creates one buffer per mount, shared by the subscription, the clear
  // callback and the cleanup.
  const [buffer] = useState(() => new LiveStateBuffer(setState));
  useEffect(() => () => buffer.stop(), [buffer]);

  useSubscription(
    RaceDashboardStateUpdatedDocument,
    isDesktopApp
      ? {
          variables: scope,
          ignoreResults: true,
          fetchPolicy: 'no-cache',
          // Because ignoreResults keeps the hook from returning data, messages arrive only here.
          // onMessage runs for each of them, whatever state it carries.
          onData: ({ data }) => {
            buffer.add(usableRaceDashboardState(data.data?.raceDashboardStateUpdated));
            onMessage();
          },
        }
      : skipToken,
  );
  return { pushedState: state, clearPushedState: useCallback(() => buffer.clear(), [buffer]) };
}
