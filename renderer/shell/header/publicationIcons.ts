/*
 * Gives each kind of published data its icon, reusing the tab icons for participants and results.
 */
import DirectionsRun from '@mui/icons-material/DirectionsRun';
import { areaIcons } from '../../tabs/areaIcons';

export const publicationIcons = {
  participants: areaIcons.participants,
  progress: DirectionsRun,
  results: areaIcons.results,
};
