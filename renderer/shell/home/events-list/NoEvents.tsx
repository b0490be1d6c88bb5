/*
 * Fills the list area with a dashed frame and a short notice when there are no rows to show, with
 * an optional button to create an event.
 */
import AddIcon from '@mui/icons-material/Add';
import EventOutlined from '@mui/icons-material/EventOutlined';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';

/**
 * Leaving out onCreate hides the button, which suits a list that is empty just because of a filter
 * or search.
 */
export function NoEvents({ onCreate }: { onCreate?: () => void }) {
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
      {onCreate && (
        <Button startIcon={<AddIcon />} onClick={onCreate}>
          {t('Create your first event')}
        </Button>
      )}
    </Stack>
  );
}
