import { Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import type { Draft } from './useDraft';

interface StoredMeanwhileProps {
  drafts: readonly Draft[];
  stored: string;
}

/** Shown if the stored value has changed since the operator started typing. Saving would overwrite it. */
export function DraftConflictNotice({ drafts, stored }: StoredMeanwhileProps) {
  const { t } = useTranslation();
  if (!drafts.some((draft) => draft.hasConflict)) return null;
  return (
    <Typography role="alert" variant="caption" sx={{ width: 1, color: 'warning.main' }}>
      {t('Saved in the meantime: {{value}}', { value: stored || '—' })}
    </Typography>
  );
}
