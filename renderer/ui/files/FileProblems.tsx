/*
 * Shows the problems of an import as one warning, or nothing if there are none. The fields besides
 * `text` fill the placeholders of its translation.
 */
import Alert from '@mui/material/Alert';
import { useTranslation } from 'react-i18next';
import type { FileProblem } from './fileText';

export function FileProblems({ problems }: { problems: readonly FileProblem[] }) {
  const { t } = useTranslation();
  if (problems.length === 0) return null;
  return (
    <Alert severity="warning" sx={{ overflowWrap: 'anywhere' }}>
      {problems.map(({ text, ...values }, index) => (
        <div key={index}>{t(text, values)}</div>
      ))}
    </Alert>
  );
}
