import { Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import type { Draft } from './useDraft';

interface StoredMeanwhileProps {
  drafts: readonly Draft[];
  /** As it is shown while nobody types. */
  stored: string;
}

/** Tells whoever is typing what somebody else has stored since he began: his own text would replace it. */
export function StoredMeanwhile({ drafts, stored }: StoredMeanwhileProps) {
  const { t } = useTranslation();
  if (!drafts.some((draft) => draft.isOvertaken)) return null;
  return (
    <Typography role="alert" variant="caption" sx={{ width: 1, color: 'warning.main' }}>
      {t('Saved meanwhile: {{value}}', { value: stored || '—' })}
    </Typography>
  );
}
