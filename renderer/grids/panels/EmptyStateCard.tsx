import PlaceholderIcon from '@mui/icons-material/InboxOutlined';
import { Box, Link, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';

interface EmptyStateCardProps {
  title: string;
  subtitle?: string;
  helpLink?: string;
}

export function EmptyStateCard({ title, subtitle, helpLink }: EmptyStateCardProps) {
  const { t } = useTranslation();
  return (
    <Box
      sx={{
        height: 400,
        display: 'flex',
        flexDirection: 'column',
        alignItems: 'center',
        justifyContent: 'center',
        gap: 1,
        p: 3,
        textAlign: 'center',
        border: '1px dashed',
        borderColor: 'custom.accent',
        borderRadius: '8px',
      }}
    >
      <PlaceholderIcon sx={{ fontSize: 60, color: 'text.secondary' }} />
      <Typography variant="h6">{title}</Typography>
      {subtitle && <Typography color="textSecondary">{subtitle}</Typography>}
      {helpLink && (
        <Link href={helpLink} target="_blank" rel="noopener noreferrer">
          {t('Learn more')}
        </Link>
      )}
    </Box>
  );
}
