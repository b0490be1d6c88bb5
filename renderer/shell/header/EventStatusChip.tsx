import EditNoteOutlined from '@mui/icons-material/EditNoteOutlined';
import PublicOutlined from '@mui/icons-material/PublicOutlined';
import Chip from '@mui/material/Chip';
import { keyframes } from '@mui/material/styles';
import { useTranslation } from 'react-i18next';

/** This animation runs all day, so it changes only the opacity, which needs no repainting. */
const pulse = keyframes`50% { opacity: 0.65; }`;

/** The chip of a draft event pulses to remind the operator to publish it. */
export function EventStatusChip({ status }: { status: string }) {
  const { t } = useTranslation();
  const isPublished = status === 'PUBLISHED';
  return (
    <Chip
      size="small"
      color={isPublished ? 'primary' : 'warning'}
      icon={isPublished ? <PublicOutlined /> : <EditNoteOutlined />}
      label={t(status)}
      sx={{
        fontWeight: 600,
        textTransform: 'uppercase',
        animation: isPublished ? 'none' : `${pulse} 2.6s ease-in-out infinite`,
        '@media (prefers-reduced-motion: reduce)': { animation: 'none' },
      }}
    />
  );
}
