import Link from '@mui/material/Link';
import { useTranslation } from 'react-i18next';
import { settings } from '../../settings';

export function LearnMore({ page }: { page: string }) {
  const { t } = useTranslation();
  return (
    <Link
      href={`${settings.helpUrl}/${page}`}
      color="inherit"
      target="_blank"
      rel="noopener noreferrer"
      sx={{ whiteSpace: 'nowrap' }}
    >
      {t('Learn more')}
    </Link>
  );
}
