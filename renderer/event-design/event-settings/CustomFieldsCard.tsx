import PlaylistAdd from '@mui/icons-material/PlaylistAdd';
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Stack from '@mui/material/Stack';
import TextField from '@mui/material/TextField';
import { useTranslation } from 'react-i18next';
import { BusyButton } from '../../ui/BusyButton';
import { SettingsCard } from './SettingsCard';
import { useCustomFields } from './useCustomFields';

export function CustomFieldsCard({ event_token }: { event_token: string }) {
  const { t } = useTranslation();
  const { labels, typed, setTyped, isAdding, isRemoving, add, remove } = useCustomFields(event_token);
  return (
    <SettingsCard
      icon={PlaylistAdd}
      title={t('Custom fields')}
      description={t(
        'Add custom fields to collect additional participant information, such as address, t-shirt size, etc. Custom fields are displayed in the participants, segments and results views and can be filtered by.',
      )}
    >
      <Stack direction="row" spacing={2} sx={{ alignItems: 'center' }}>
        <TextField
          label={t('Custom Field Label')}
          value={typed}
          sx={{ width: 340 }}
          onChange={({ target }) => setTyped(target.value)}
          onKeyDown={({ key }) => key === 'Enter' && void add()}
        />
        <BusyButton
          variant="contained"
          isBusy={isAdding}
          busyLabel={t('Adding...')}
          onClick={() => void add()}
        >
          {t('Add')}
        </BusyButton>
      </Stack>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1, mt: labels.length > 0 ? 2 : 0 }}>
        {labels.map((label) => (
          <Chip key={label} label={label} disabled={isRemoving} onDelete={() => void remove(label)} />
        ))}
      </Box>
    </SettingsCard>
  );
}
