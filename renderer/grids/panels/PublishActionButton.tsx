import ArrowIcon from '@mui/icons-material/ArrowForwardRounded';
import PublishIcon from '@mui/icons-material/CloudUploadRounded';
import { Box, Button, CircularProgress, Collapse, Fade, keyframes, Tooltip } from '@mui/material';

interface PublishActionButtonProps {
  visible?: boolean;
  loading?: boolean;
  disabled?: boolean;
  /** Hides the label, unless it shows a countdown. */
  compact?: boolean;
  countdownLabel?: string | null;
  disabledReason?: string | null;
  onClick: () => void;
  label: string;
  tooltip?: string;
}

const drop = keyframes`
  from { opacity: 0; transform: translateY(-4px) scale(0.96); }
  to { opacity: 1; transform: none; }
`;
const pulse = keyframes`
  from { box-shadow: 0 0 0 0 rgba(255, 152, 0, 0.35); }
  to { box-shadow: 0 0 0 10px rgba(255, 152, 0, 0); }
`;

const timing = { enter: 260, exit: 180 };

/** Animated when it appears, so that the operator notices it. */
export function PublishActionButton(props: PublishActionButtonProps) {
  const { visible = true, loading = false, disabled = false, compact = false, onClick, label } = props;
  const text = props.countdownLabel || (compact ? '' : label);

  return (
    <Collapse
      in={visible}
      orientation="horizontal"
      timeout={timing}
      mountOnEnter
      unmountOnExit
      sx={{ flexShrink: 0 }}
    >
      <Fade in={visible} timeout={timing}>
        <Box sx={{ display: 'inline-flex', p: 1.25 }}>
          <Tooltip title={props.disabledReason || props.tooltip || ''}>
            <span>
              <Button
                variant="contained"
                color="warning"
                size="small"
                aria-label={label}
                disabled={disabled || loading}
                onClick={onClick}
                sx={{
                  minWidth: 38,
                  px: text ? 1.5 : 0.75,
                  gap: 0.5,
                  borderRadius: 5,
                  bgcolor: 'warning.main',
                  color: 'warning.contrastText',
                  whiteSpace: 'nowrap',
                  textTransform: 'uppercase',
                  transition: 'transform 180ms',
                  animation: `${drop} 320ms ease-out, ${pulse} 1700ms ease-out`,
                  '&:hover': { transform: 'translateY(-1px)', bgcolor: 'warning.dark' },
                }}
              >
                <PublishIcon fontSize="small" />
                {text}
                {loading ? <CircularProgress size={14} color="inherit" /> : <ArrowIcon fontSize="small" />}
              </Button>
            </span>
          </Tooltip>
        </Box>
      </Fade>
    </Collapse>
  );
}
