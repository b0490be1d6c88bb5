/*
 * Draws the card with one switch for each publication kind. It keeps no settings itself: a flip
 * calls onSwitch with the kind and the new value, and the switch moves only when the caller passes
 * changed settings back.
 */
import Box from '@mui/material/Box';
import Divider from '@mui/material/Divider';
import Paper from '@mui/material/Paper';
import Switch from '@mui/material/Switch';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import type { PublicationAutoUpdate } from '../../data/publication/publication';
import type { PublicationKind } from '../../domain/contracts/publicLists';
import { publicationIcons } from './publicationIcons';

/**
 * The order here is the order on screen. Labels are translation keys, translated during rendering
 * so that they follow the current language.
 */
const kinds: { kind: PublicationKind; label: string }[] = [
  { kind: 'participants', label: 'Participants' },
  { kind: 'results', label: 'Results' },
  { kind: 'progress', label: 'Race progress' },
];

interface AutoPublishPanelProps {
  settings: PublicationAutoUpdate;
  active: boolean;
  /**
   * One flag locks all the switches, so a second change cannot start from settings that are still
   * being saved.
   */
  disabled: boolean;
  onSwitch: (kind: PublicationKind, on: boolean) => void;
}

export function AutoPublishPanel({ settings, active, disabled, onSwitch }: AutoPublishPanelProps) {
  const { t } = useTranslation();
  // Counts the listed kinds only: participants and results on with progress off gives 2.
  const count = kinds.filter(({ kind }) => settings[kind]).length;
  return (
    <Paper elevation={8} sx={{ width: 280, p: 2, bgcolor: 'custom.menuBackground' }}>
      <Typography sx={{ fontWeight: 600 }}>{t('Auto publish')}</Typography>
      <Typography variant="caption" sx={{ color: 'text.secondary' }}>
        {active
          ? t('{{count}} automatic update(s) active', { count })
          : t('Keep public event data updated automatically')}
      </Typography>
      <Divider sx={{ my: 1 }} />
      {kinds.map(({ kind, label }) => {
        // The capital letter is required, as JSX would read a lowercase name as an HTML tag.
        const Icon = publicationIcons[kind];
        // Rendering the row as a label ties the text to the switch, so clicking the text flips it
        // too.
        return (
          <Box key={kind} component="label" sx={{ display: 'flex', alignItems: 'center', gap: 1, py: 0.25 }}>
            <Icon fontSize="small" sx={{ color: 'text.secondary' }} />
            <Typography variant="body2" sx={{ flex: 1 }}>
              {t(label)}
            </Typography>
            <Switch
              size="small"
              checked={settings[kind]}
              disabled={disabled}
              onChange={(_event, on) => onSwitch(kind, on)}
            />
          </Box>
        );
      })}
      <Typography variant="caption" sx={{ color: 'text.secondary' }}>
        {t('Changes save immediately')}
      </Typography>
    </Paper>
  );
}
