import type { SvgIconComponent } from '@mui/icons-material';
import IconButton from '@mui/material/IconButton';
import Tooltip from '@mui/material/Tooltip';

interface MapButtonProps {
  label: string;
  icon: SvgIconComponent;
  onClick: () => void;
  disabled?: boolean;
  highlighted?: boolean;
}

export function MapButton({ label, icon: Icon, highlighted, ...button }: MapButtonProps) {
  return (
    <Tooltip describeChild title={label}>
      <span>
        <IconButton aria-label={label} color={highlighted ? 'primary' : 'default'} {...button}>
          <Icon fontSize="small" />
        </IconButton>
      </span>
    </Tooltip>
  );
}
