/*
 * Provides two layers that cover the reference table: a progress message, and the preview of a CSV
 * file before it is sent. Both share the same dimmed backdrop. The preview changes nothing by
 * itself; its buttons pass the parsed rows and an operation to the shared changes object, or
 * discard the file.
 */
import {
  Box,
  Button,
  CircularProgress,
  Paper,
  Stack,
  Table,
  TableBody,
  TableCell,
  TableHead,
  TableRow,
  Typography,
} from '@mui/material';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { FileProblems } from '../../ui/files/FileProblems';
import type { ReferenceBusyStep, ReferenceCsvPreview } from './referenceTableModel';
import type { ReferenceChanges } from './useReferenceChanges';

/**
 * The backdrop fills its nearest positioned ancestor, so the parent needs a position such as
 * relative. Content taller than that area scrolls inside the layer.
 */
function Overlay({ children }: { children: ReactNode }) {
  return (
    <Box
      sx={{
        position: 'absolute',
        inset: 0,
        zIndex: 2,
        p: 3,
        display: 'grid',
        placeItems: 'center',
        overflow: 'auto',
        bgcolor: 'rgba(0, 0, 0, 0.65)',
      }}
    >
      {children}
    </Box>
  );
}

/**
 * The status role lets screen readers announce each new step without moving the focus. A step may
 * come without a detail.
 */
export function BusyOverlay({ label, detail }: ReferenceBusyStep) {
  return (
    <Overlay>
      <Paper role="status" sx={{ p: 3, bgcolor: 'custom.modalBackground', textAlign: 'center' }}>
        <CircularProgress size={28} />
        <Typography sx={{ fontWeight: 700 }}>{label}</Typography>
        <Typography variant="body2">{detail}</Typography>
      </Paper>
    </Overlay>
  );
}

interface CsvPreviewPanelProps {
  csv: ReferenceCsvPreview;
  changes: ReferenceChanges;
  /**
   * Tells whether a table already exists. If not, there is nothing to append to, and only the
   * button that sends REPLACE is offered, labelled as an upload.
   */
  isLoaded: boolean;
}

export function CsvPreviewPanel({ csv, changes, isLoaded }: CsvPreviewPanelProps) {
  const { t } = useTranslation();
  // A file without accepted rows cannot be sent, which also prevents replacing the table with
  // nothing. It can still be discarded, because that button is blocked only while busy.
  const cannotSend = changes.isBusy || csv.rows.length === 0;
  // The table shows the first 6 rows as a sample, but the buttons send all of them: with 200
  // accepted rows, 6 are visible and 200 are sent. Problems are cut to the first 4, and a dash
  // stands for a column that was not found.
  return (
    <Overlay>
      <Stack
        component={Paper}
        spacing={1}
        sx={{
          p: 2,
          bgcolor: 'custom.modalBackground',
          width: 1,
          boxSizing: 'border-box',
          overflowWrap: 'anywhere',
        }}
      >
        <Typography sx={{ fontWeight: 700 }}>{`${t('CSV preview')}: ${csv.fileName}`}</Typography>
        <Typography variant="body2">{`${t('Mapped columns')}: ${csv.chipHeader ?? '—'} / ${csv.bibHeader ?? '—'}`}</Typography>
        <Typography variant="body2">{`${t('Accepted rows')}: ${csv.rows.length}`}</Typography>
        <FileProblems problems={csv.errors.slice(0, 4)} />
        {csv.rows.length > 0 && (
          <Table size="small">
            <TableHead>
              <TableRow>
                <TableCell>{t('Chip / EPC')}</TableCell>
                <TableCell>{t('Bib')}</TableCell>
              </TableRow>
            </TableHead>
            <TableBody>
              {csv.rows.slice(0, 6).map(({ chip_code, bib }, index) => (
                <TableRow key={index}>
                  <TableCell>{chip_code}</TableCell>
                  <TableCell>{bib}</TableCell>
                </TableRow>
              ))}
            </TableBody>
          </Table>
        )}
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1, pt: 1 }}>
          <Button
            variant="contained"
            disabled={cannotSend}
            onClick={() => changes.sendFile('REPLACE', csv.rows)}
          >
            {t(isLoaded ? 'Replace table' : 'Upload table')}
          </Button>
          {isLoaded && (
            <Button
              variant="outlined"
              disabled={cannotSend}
              onClick={() => changes.sendFile('UPSERT', csv.rows)}
            >
              {t('Append to current table')}
            </Button>
          )}
          <Button disabled={changes.isBusy} onClick={changes.discardFile}>
            {t('Discard preview')}
          </Button>
        </Box>
      </Stack>
    </Overlay>
  );
}
