import ManageSearchRounded from '@mui/icons-material/ManageSearchRounded';
import ButtonBase from '@mui/material/ButtonBase';
import IconButton, { type IconButtonProps } from '@mui/material/IconButton';
import { useTheme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import type { CheckpointProgressGroup } from '../../domain/results/checkpointProgress';
import { processPassingsColor } from '../../grids/columns/colors';
import { areaIcons } from '../../tabs/areaIcons';
import { openCheckpointDashboard } from '../../tabs/openTabs';

const CheckpointIcon = areaIcons.checkpoints;

export function CheckpointLink({
  checkpointToken,
  checkpointName,
  processPassings = false,
}: Omit<CheckpointProgressGroup, 'rows'>) {
  const theme = useTheme();
  const checkpoint_token = checkpointToken?.trim();
  return (
    <ButtonBase
      disabled={!checkpoint_token}
      sx={{ gap: 0.75, minWidth: 0 }}
      onClick={() => openCheckpointDashboard({ checkpoint_token, name: checkpointName })}
    >
      <CheckpointIcon sx={{ fontSize: 20, color: processPassingsColor(processPassings, theme) }} />
      <Typography noWrap sx={{ fontWeight: 600 }}>
        {checkpointName}
      </Typography>
    </ButtonBase>
  );
}

export function CheckpointButton({ label, ...button }: IconButtonProps & { label: string }) {
  return (
    <Tooltip describeChild title={label}>
      <span>
        <IconButton
          size="small"
          className="draggable-cancel"
          sx={{ p: 0.25 }}
          aria-label={label}
          {...button}
        />
      </span>
    </Tooltip>
  );
}

export function LookupButton(button: IconButtonProps) {
  const { t } = useTranslation();
  return (
    <CheckpointButton label={t('Lookup participant crossings')} {...button}>
      <ManageSearchRounded fontSize="small" />
    </CheckpointButton>
  );
}
