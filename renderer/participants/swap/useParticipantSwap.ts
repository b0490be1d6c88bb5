import { skipToken, useApolloClient, useQuery } from '@apollo/client/react';
import { useMemo, useState } from 'react';
import {
  GetParticipantInfoDocument,
  GetParticipantSwapRankingPreviewDocument,
  GetPassingsByParticipantDocument,
} from '../../data/generated/graphql';
import { reportLocalRecalculation } from '../../data/live/eventDataPreparation';
import { errorMessage } from '../../domain/formats/errorMessage';
import type { Participant, Race } from '../../domain/generated/records';
import { useLatest } from '../../grids/state/useLatest';
import { assessPassingsCompatibility } from './passingsCompatibility';
import {
  describeUnswappedDetails,
  racesOfSwap,
  readRankingPreview,
  refusedBib,
  type SwapMode,
  type SwapParticipant,
} from './swapModel';

export interface ParticipantSwapProps {
  open: boolean;
  eventToken: string;
  sourceParticipant: SwapParticipant | null;
  races: readonly Race[];
  /** The dialog stays open until its parent component closes it. */
  onConfirmSwap: (target: SwapParticipant, mode: SwapMode) => Promise<unknown>;
}

const NOT_FOUND = 'No participant was found with that bib number.';

export function useParticipantSwap(props: ParticipantSwapProps) {
  const { open, eventToken: event_token, sourceParticipant: source, races, onConfirmSwap } = props;
  const client = useApolloClient();
  const [bib, setBib] = useState('');
  const [target, setTarget] = useState<Participant | null>(null);
  const [message, setMessage] = useState('');
  const [mode, setMode] = useState<SwapMode>('BIB');
  const [isLookingUp, setLookingUp] = useState(false);
  const latest = useLatest({ open, bib: bib.trim() });

  const [wasOpen, setWasOpen] = useState(open);
  if (open !== wasOpen) {
    setWasOpen(open);
    changeBib('');
    setMode('BIB');
  }

  function changeBib(typed: string): void {
    setBib(typed);
    setTarget(null);
    setMessage('');
  }

  async function lookUp(searchedBib: string): Promise<Participant | string> {
    try {
      const { data } = await client.query({
        query: GetParticipantInfoDocument,
        variables: { event_token, bib: searchedBib },
        fetchPolicy: 'network-only',
      });
      const found = data?.getParticipantInfo;
      if (!found) return NOT_FOUND;
      const isSource = found.participant_token === source?.participant_token;
      return isSource ? 'The selected bib belongs to the current participant.' : found;
    } catch (error) {
      const reason = errorMessage(error);
      if (reason.includes('ParticipantNotFound')) return NOT_FOUND;
      return reason || 'Could not load participant preview.';
    }
  }

  async function preview(): Promise<void> {
    const searchedBib = bib.trim();
    const refusal = refusedBib(searchedBib, source);
    setTarget(null);
    setMessage(refusal);
    if (refusal) return;

    setLookingUp(true);
    const found = await lookUp(searchedBib);
    setLookingUp(false);
    // While the request was running, the operator may have typed another bib.
    if (!latest.current.open || latest.current.bib !== searchedBib) return;
    if (typeof found === 'string') setMessage(found);
    else setTarget(found);
  }

  const situation = racesOfSwap(races, source, target);
  const { sourceRace, targetRace, isSameRace } = situation;
  const isBlocked = mode === 'TIME' && target !== null && !isSameRace;

  const ofParticipant = (participant: SwapParticipant | null) =>
    open && participant?.participant_token
      ? {
          variables: { event_token, participant_token: participant.participant_token },
          fetchPolicy: 'cache-and-network' as const,
        }
      : skipToken;
  const sourcePassings = useQuery(GetPassingsByParticipantDocument, ofParticipant(source));
  const targetPassings = useQuery(GetPassingsByParticipantDocument, ofParticipant(target));
  // The rows of some grids do not contain all fields.
  const sourceRecord = useQuery(GetParticipantInfoDocument, ofParticipant(source));
  const ofSource = sourcePassings.data?.getPassingsByParticipant;
  const ofTarget = targetPassings.data?.getPassingsByParticipant;
  const projections = useMemo(
    () => ({
      source: assessPassingsCompatibility(ofSource, targetRace),
      target: assessPassingsCompatibility(ofTarget, sourceRace),
    }),
    [ofSource, ofTarget, sourceRace, targetRace],
  );

  const tokens = { source: source?.participant_token, target: target?.participant_token };
  const ranking = useQuery(
    GetParticipantSwapRankingPreviewDocument,
    open && mode === 'TIME' && !isBlocked && tokens.source && tokens.target
      ? {
          variables: {
            event_token,
            source_participant_token: tokens.source,
            target_participant_token: tokens.target,
          },
          fetchPolicy: 'network-only',
        }
      : skipToken,
  );

  async function confirm(): Promise<void> {
    if (!target || isBlocked) return;
    const swap = () => onConfirmSwap(target, mode).then(() => true);
    await reportLocalRecalculation(event_token, 'action_swapping_participants', swap).catch(() => false);
  }

  return {
    bib,
    changeBib,
    target,
    message,
    mode,
    setMode,
    isLookingUp,
    preview,
    confirm,
    canSwap: target !== null && !isLookingUp && !isBlocked,
    outcome: {
      ...situation,
      mode,
      isBlocked,
      projections,
      unswappedDetails: [sourceRecord.data?.getParticipantInfo, target]
        .map(describeUnswappedDetails)
        .filter(Boolean),
      arePassingsLoading: (sourcePassings.loading && !ofSource) || (targetPassings.loading && !ofTarget),
      ranking: readRankingPreview(ranking.data?.getParticipantSwapRankingPreview),
      isRankingLoading: ranking.loading,
    },
  };
}

export type SwapOutcomeData = ReturnType<typeof useParticipantSwap>['outcome'];
