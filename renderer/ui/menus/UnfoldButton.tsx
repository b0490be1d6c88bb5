import ExpandLess from '@mui/icons-material/ExpandLess';
import ExpandMore from '@mui/icons-material/ExpandMore';
import IconButton from '@mui/material/IconButton';

interface UnfoldButtonProps {
  label: string;
  isUnfolded: boolean;
  onToggle: () => void;
}

export function UnfoldButton({ label, isUnfolded, onToggle }: UnfoldButtonProps) {
  return (
    <IconButton size="small" aria-label={label} aria-expanded={isUnfolded} onClick={onToggle}>
      {isUnfolded ? <ExpandLess /> : <ExpandMore />}
    </IconButton>
  );
}
