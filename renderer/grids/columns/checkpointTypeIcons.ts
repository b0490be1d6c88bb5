import type { SvgIconComponent } from '@mui/icons-material';
import IntermediateIcon from '@mui/icons-material/AdjustRounded';
import StartIcon from '@mui/icons-material/PlayCircleOutlineRounded';
import FinishIcon from '@mui/icons-material/SportsScoreRounded';

export const CHECKPOINT_TYPE_ICONS: Readonly<Record<string, SvgIconComponent | undefined>> = {
  START: StartIcon,
  INTERMEDIATE: IntermediateIcon,
  SECTOR: IntermediateIcon,
  FINISH: FinishIcon,
  LAP_GATE: FinishIcon,
};
