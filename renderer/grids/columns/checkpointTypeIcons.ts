import type { SvgIconComponent } from '@mui/icons-material';
import IntermediateIcon from '@mui/icons-material/AdjustRounded';
import StartIcon from '@mui/icons-material/PlayCircleOutlineRounded';
import FinishIcon from '@mui/icons-material/SportsScoreRounded';

/** The icon that stands for each type of checkpoint; other types have none. */
export const CHECKPOINT_TYPE_ICONS: Readonly<Record<string, SvgIconComponent | undefined>> = {
  START: StartIcon,
  INTERMEDIATE: IntermediateIcon,
  SECTOR: IntermediateIcon,
  FINISH: FinishIcon,
  LAP_GATE: FinishIcon,
};
