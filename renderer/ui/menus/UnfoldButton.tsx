import ExpandLess from '@mui/icons-material/ExpandLess';
import ExpandMore from '@mui/icons-material/ExpandMore';
import IconButton from '@mui/material/IconButton';

interface UnfoldButtonProps {
  /** The name of the hidden content. Translated by the caller. */
  label: string;
  isUnfolded: boolean;
  onToggle: () => void;
}

/** Shows or hides the details below a row of a side menu. */
export function UnfoldButton({ label, isUnfolded, onToggle }: UnfoldButtonProps) {
  return (
    <IconButton size="small" aria-label={label} aria-expanded={isUnfolded} onClick={onToggle}>
      {isUnfolded ? <ExpandLess /> : <ExpandMore />}
    </IconButton>
  );
}
