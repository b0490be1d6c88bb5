/*
 * Looks up a bib's rows with a GraphQL query and turns the result into a count and one chip per
 * row, or into a line that says why there are none. The query is skipped unless the event has a
 * reference table and a bib is given. Without a table nothing is rendered, whereas an empty bib
 * still shows the section with a hint.
 */
import { skipToken, useQuery } from '@apollo/client/react';
import LinkIcon from '@mui/icons-material/Link';
import { Box, Chip, CircularProgress, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { GetChipBibReferencesByBibDocument } from '../../data/generated/graphql';
import { hasChipBibReferenceTable } from '../../domain/rules/referenceTable';
import { errorText } from '../../ui/toasts/toasts';

const line = { display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 1 };

/** Shows the chips that the event's reference table assigns to a bib. */
export function ReferenceChips({ event_token, bib }: { event_token: string; bib: string }) {
  const { t } = useTranslation();
  const hasChipReferenceTable = hasChipBibReferenceTable(useAppConfiguration().eventConfig);
  const { data, loading, error } = useQuery(
    GetChipBibReferencesByBibDocument,
    hasChipReferenceTable && bib
      ? { variables: { event_token, bib }, fetchPolicy: 'cache-and-network' }
      : skipToken,
  );
  // Returns only after the hooks, which must run in the same order on every render.
  if (!hasChipReferenceTable) return null;

  // Testing the bib again gives an empty list for an empty bib, whatever data still holds.
  const references = (bib && data?.getChipBibReferencesByBib) || [];
  // Cached rows stay visible while the network refreshes them; the spinner is only for having
  // nothing yet.
  const loadingChipReferences = loading && !data;
  const noneText = bib
    ? 'No active reference rows are linked to this bib yet.'
    : 'Set a bib number to inspect which chip codes are linked in the reference table.';
  return (
    <Box sx={{ gridColumn: '1 / -1', display: 'grid', gap: 1, color: 'text.secondary' }}>
      <Box sx={line}>
        <LinkIcon fontSize="small" />
        <Typography variant="caption">{t('Reference chips')}</Typography>
        {loadingChipReferences ? (
          <CircularProgress size={14} />
        ) : (
          <Chip size="small" label={t('{{count}} linked', { count: references.length })} />
        )}
      </Box>
      <Box sx={line}>
        {references.map(({ id, chip_code }) => (
          <Chip key={id} size="small" variant="outlined" label={chip_code} />
        ))}
        {!loadingChipReferences && references.length === 0 && (
          <Typography variant="caption">{error ? errorText(error) : t(noneText)}</Typography>
        )}
      </Box>
    </Box>
  );
}
