import type { SvgIconComponent } from '@mui/icons-material';
import DirectionsRun from '@mui/icons-material/DirectionsRun';
import Loop from '@mui/icons-material/Loop';

const LAPS_FORMATS = ['TIME_TRIAL', 'TT', 'TT_RACE'];

export function isLapsRace(timingFormat: string | null | undefined): boolean {
  return LAPS_FORMATS.includes(timingFormat ?? '');
}

export function raceIcon(timingFormat: string | null | undefined): SvgIconComponent {
  return isLapsRace(timingFormat) ? Loop : DirectionsRun;
}
