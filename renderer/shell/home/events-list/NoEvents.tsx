import EventOutlined from '@mui/icons-material/EventOutlined';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';

export function NoEvents() {
  const { t } = useTranslation();
  return (
    <Stack
      spacing={1.5}
      sx={{
        height: 1,
        alignItems: 'center',
        justifyContent: 'center',
        border: '1px dashed',
        borderColor: 'text.disabled',
        borderRadius: 2,
        color: 'text.secondary',
      }}
    >
      <EventOutlined fontSize="large" />
      <Typography>{t('No events found')}</Typography>
    </Stack>
  );
}
