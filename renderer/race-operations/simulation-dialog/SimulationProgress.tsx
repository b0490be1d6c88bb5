import Chip, { type ChipProps } from '@mui/material/Chip';
import LinearProgress from '@mui/material/LinearProgress';
import Stack from '@mui/material/Stack';
import { keyframes } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import type { RaceSimulationStatus } from '../../data/simulation/RaceSimulation';
import { useRaceSimulation } from '../../data/simulation/RaceSimulationProvider';
import { useSimulatedRaceClock } from '../../data/simulation/useSimulatedRaceClock';
import { describeProgress } from './simulationDialogModel';

const pulse = keyframes`50% { opacity: 0.65; }`;

const STATUS_CHIPS: Record<RaceSimulationStatus, ChipProps & { label: string }> = {
  idle: { label: 'Idle', variant: 'outlined' },
  running: { label: 'Simulation running', color: 'primary', sx: { animation: `${pulse} 1.6s infinite` } },
  paused: { label: 'Simulation paused', color: 'warning' },
  completed: { label: 'Simulation completed', color: 'success' },
  cancelled: { label: 'Simulation cancelled', color: 'warning' },
  failed: { label: 'Simulation failed', color: 'error' },
};

export function SimulationStatus() {
  const { t } = useTranslation();
  const chip = STATUS_CHIPS[useRaceSimulation((state) => state.status)];
  return (
    <>
      <Chip {...chip} size="small" label={t(chip.label)} style={{ minWidth: 0 }} />
      <Typography sx={{ fontFamily: 'monospace', fontWeight: 700 }}>
        {useSimulatedRaceClock(null).formattedSimulationClock}
      </Typography>
    </>
  );
}

export function SimulationProgress() {
  const { t } = useTranslation();
  const isRunning = useRaceSimulation(({ status }) => status === 'running');
  // Three separate selectors, because the state itself changes with every frame of the clock.
  const heading = useRaceSimulation((state) => describeProgress(state, t).heading);
  const text = useRaceSimulation((state) => describeProgress(state, t).text);
  const percent = useRaceSimulation((state) => describeProgress(state, t).percent);
  return (
    <Stack spacing={0.5}>
      {heading && <Typography variant="body2">{heading}</Typography>}
      <LinearProgress
        variant="determinate"
        value={percent}
        aria-label={text}
        sx={({ palette }) => ({
          height: 6,
          borderRadius: 3,
          boxShadow: isRunning ? `0 0 8px ${palette.primary.main}` : 'none',
        })}
      />
      <Typography variant="caption" sx={{ color: 'text.secondary' }}>
        {text}
      </Typography>
    </Stack>
  );
}
