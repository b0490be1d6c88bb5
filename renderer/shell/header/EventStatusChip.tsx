import EditNoteOutlined from '@mui/icons-material/EditNoteOutlined';
import PublicOutlined from '@mui/icons-material/PublicOutlined';
import Chip from '@mui/material/Chip';
import { keyframes } from '@mui/material/styles';
import { useTranslation } from 'react-i18next';

/** It runs all day: the browser animates opacity without drawing the page again. */
const pulse = keyframes`50% { opacity: 0.65; }`;

/** Whether the public sees the event; a draft keeps reminding that it doesn't. */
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
