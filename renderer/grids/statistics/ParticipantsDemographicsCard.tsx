/*
 * Shows the participants by gender, age group or group in one donut card, with buttons to switch
 * between these modes. The distributions come from the caller or are counted from the
 * participants, and the modes offered are those that have items. Mode and filter are controlled by
 * the parent: clicks only call onModeChange and onChange, and the card changes when new props
 * arrive.
 */
import { ToggleButton, ToggleButtonGroup, useTheme } from '@mui/material';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import type { GenderMapping } from '../../domain/generated/records';
import type {
  CountedParticipant,
  DemographicsFilter,
  DemographicsMode,
} from '../../domain/rules/participantStatistics';
import {
  availableDemographicsModes,
  buildDemographicsDistributions,
  type DemographicsDistributions,
} from './demographics';
import { DonutChartCard } from './DonutChartCard';

interface ParticipantsDemographicsCardProps {
  participants?: readonly CountedParticipant[];
  /** If missing, the card counts the `participants` itself. */
  distributions?: DemographicsDistributions | null;
  /**
   * Shown in the centre instead of the length of `participants`, for example when only
   * `distributions` are passed.
   */
  participantsCount?: number | null;
  participantsLabel?: string;
  maxWidth?: number;
  genderMapping?: GenderMapping | null;
  mode?: DemographicsMode;
  value?: DemographicsFilter | null;
  onModeChange?: (mode: DemographicsMode) => void;
  onChange?: (filter: DemographicsFilter | null) => void;
}

/**
 * One shared array keeps its identity between renders, so the memoised distributions are not
 * rebuilt when no participants are passed.
 */
const noParticipants: readonly CountedParticipant[] = [];
const modeLabels: Record<DemographicsMode, string> = {
  gender: 'Gender',
  age_group: 'Age_group',
  group: 'Group',
};

export function ParticipantsDemographicsCard(props: ParticipantsDemographicsCardProps) {
  const { participants = noParticipants, participantsLabel, maxWidth = 360, genderMapping, value } = props;
  const { onModeChange, onChange } = props;
  const { t } = useTranslation();
  const theme = useTheme();
  const distributions = useMemo(
    () => props.distributions ?? buildDemographicsDistributions({ participants, t, theme, genderMapping }),
    [props.distributions, participants, t, theme, genderMapping],
  );

  const modes = availableDemographicsModes(distributions);
  // A requested mode without items gives way to the first available one. If no mode has items, the
  // card is hidden.
  const mode = modes.find((available) => available === props.mode) ?? modes[0];
  if (!mode) return null;

  const items = distributions[mode];
  // A filter of another mode, or one whose slice is gone, selects nothing, and the centre then
  // shows the overall count.
  const selected = value?.mode === mode ? items.find((item) => item.id === value.value) : undefined;
  // Zero is a valid count. A missing or negative one falls back to the number of participants.
  const isCountGiven = typeof props.participantsCount === 'number' && props.participantsCount >= 0;
  const count = isCountGiven ? props.participantsCount : participants.length;
  const label = participantsLabel || t('donut.participants');

  // In an exclusive group, a click on the active button reports null. Ignoring it keeps one mode
  // chosen.
  const modeSwitch = modes.length > 1 && (
    <ToggleButtonGroup
      exclusive
      size="small"
      value={mode}
      onChange={(_, chosen: DemographicsMode | null) => chosen && onModeChange?.(chosen)}
      sx={{ '& .MuiToggleButton-root': { py: 0, px: 1, fontSize: 11, textTransform: 'none' } }}
    >
      {modes.map((available) => (
        <ToggleButton key={available} value={available}>
          {t(modeLabels[available])}
        </ToggleButton>
      ))}
    </ToggleButtonGroup>
  );

  return (
    <DonutChartCard
      data={items}
      totalLabel={label}
      centerLabel={selected?.label ?? label}
      centerValue={selected?.value ?? count}
      controls={modeSwitch || undefined}
      maxWidth={maxWidth}
      height={182}
      selectedItemId={selected?.id ?? null}
      onItemClick={onChange && ((id) => onChange(id === null ? null : { mode, value: id }))}
    />
  );
}
