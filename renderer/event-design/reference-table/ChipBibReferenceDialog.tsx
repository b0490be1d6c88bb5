/*
 * Shows the dialog for viewing and changing the reference table of an event. One hook supplies the
 * page of rows and the filter, another holds the pending changes, and both are passed down to the
 * form, the grid and the overlays. A chosen CSV file is first read into a preview that covers the
 * normal content; rows are sent from there. While a change is running, the dialog cannot be
 * closed.
 */
import TableIcon from '@mui/icons-material/TableChartOutlined';
import { Alert, Box, Button, CircularProgress, Divider, Stack, TextField, Typography } from '@mui/material';
import { useRef, type FormEvent } from 'react';
import { useTranslation } from 'react-i18next';
import type { EventConfig } from '../../data/AppConfigurationProvider';
import { LearnMore } from '../../ui/dialogs/LearnMore';
import { PlainDialog } from '../../ui/dialogs/PlainDialog';
import { errorText } from '../../ui/toasts/toasts';
import { ReferenceGrid } from './ReferenceGrid';
import { BusyOverlay, CsvPreviewPanel } from './ReferenceOverlays';
import { formatReferenceTimestamp } from './referenceTableModel';
import { useReferenceChanges, type ReferenceChanges } from './useReferenceChanges';
import { useReferencePage } from './useReferencePage';

interface ChipBibReferenceDialogProps {
  eventToken: string;
  eventInfo: EventConfig;
  onClose: () => void;
}

/** The reference table assigns chips to bibs. */
export function ChipBibReferenceDialog({ eventToken, eventInfo, onClose }: ChipBibReferenceDialogProps) {
  const { t } = useTranslation();
  // The page and the changes are created here, above the grid and the overlays, so that these
  // share one state. For example, the preview can use page.isLoaded to choose its buttons.
  const page = useReferencePage(eventToken, eventInfo);
  const changes = useReferenceChanges(eventToken, eventInfo);
  const { csv, busyStep, isBusy, lastPreview } = changes;
  const updated = formatReferenceTimestamp(eventInfo.chip_bib_reference_updated_at);
  // While a CSV preview exists, the content below it is inert, so it can be neither clicked nor
  // reached with the keyboard. The preview is a sibling of that content and stays usable. The busy
  // overlay comes last and therefore covers the preview as well. At most 4 errors and 3 warnings
  // of the last preview are shown, so a bad file cannot flood the dialog.
  return (
    <PlainDialog
      title={t('Reference table')}
      icon={TableIcon}
      width={680}
      canClose={!isBusy}
      onClose={onClose}
    >
      <Stack spacing={1.5}>
        <Typography variant="body2" sx={{ color: 'text.secondary' }}>
          {t('Upload, search, review and edit the event chip/EPC to bib reference table.')}{' '}
          <LearnMore page="reference-table" />
        </Typography>
        <Messages severity="error" texts={lastPreview?.errors?.slice(0, 4).map(({ message }) => message)} />
        <Messages severity="info" texts={lastPreview?.warnings?.slice(0, 3)} />
        <Box sx={{ position: 'relative' }}>
          <Stack spacing={1.5} inert={csv !== null} sx={{ pt: 1 }}>
            <AddForm changes={changes} />
            <Divider />
            <Box sx={{ display: 'flex', justifyContent: 'space-between' }}>
              <Button
                variant="text"
                color="error"
                disabled={isBusy || !page.isLoaded}
                onClick={changes.clearTable}
              >
                {t('Clear table')}
              </Button>
              <TextField
                size="small"
                placeholder={t('Filter by chip or bib')}
                value={page.filter}
                onChange={({ target }) => page.setFilter(target.value)}
                slotProps={{ input: { endAdornment: page.isFiltering && <CircularProgress size={16} /> } }}
                sx={{ width: 240 }}
              />
            </Box>
            <ReferenceGrid page={page} changes={changes} />
            <Typography variant="caption" sx={{ color: 'text.secondary' }}>
              {`${t('Rows')}: ${page.rowCount} · ${t('Updated')}: ${updated}`}
            </Typography>
          </Stack>
          {csv && <CsvPreviewPanel csv={csv} changes={changes} isLoaded={page.isLoaded} />}
          {busyStep && <BusyOverlay {...busyStep} />}
        </Box>
      </Stack>
    </PlainDialog>
  );
}

/**
 * The default covers the time before any preview exists, when the optional chains yield undefined.
 * Without texts there is no alert at all.
 */
function Messages({ severity, texts = [] }: { severity: 'error' | 'info'; texts?: unknown[] }) {
  return (
    texts.length > 0 && <Alert severity={severity}>{texts.map((text) => errorText(text)).join(' ')}</Alert>
  );
}

function AddForm({ changes }: { changes: ReferenceChanges }) {
  const { t } = useTranslation();
  const chooser = useRef<HTMLInputElement>(null);
  // This is a plain function rather than a component. A component declared here would be a new
  // type in each render, and React would remount the input and drop its focus while the user
  // types.
  const field = (name: 'chip_code' | 'bib', label: string, flex: number) => (
    <TextField
      size="small"
      label={t(label)}
      value={changes.newRow[name]}
      onChange={({ target }) => changes.type(name, target.value)}
      error={changes.messages[name] !== ''}
      helperText={t(changes.messages[name])}
      sx={{ flex }}
    />
  );
  // Without preventDefault the browser would submit the form itself and reload the page. Pressing
  // Enter in a field also ends up here, except while busy, because a disabled submit button blocks
  // that too.
  function submit(event: FormEvent) {
    event.preventDefault();
    changes.addRow();
  }
  // The file input is hidden, so the upload button clicks it through the ref. That button does not
  // submit the form, as Material UI gives buttons the type "button" by default.
  return (
    <Box component="form" onSubmit={submit} sx={{ display: 'flex', alignItems: 'flex-start', gap: 1 }}>
      {field('chip_code', 'Chip / EPC', 3)}
      {field('bib', 'Bib', 2)}
      <Button type="submit" variant="contained" disabled={changes.isBusy}>
        {t('Add row')}
      </Button>
      <Button variant="outlined" disabled={changes.isBusy} onClick={() => chooser.current?.click()}>
        {t('Upload CSV')}
      </Button>
      <input
        ref={chooser}
        hidden
        type="file"
        accept=".csv,text/csv,text/plain"
        onChange={({ target }) => {
          // The file is taken before the input is reset, since the reset empties the file list.
          // Without a selected file, nothing is read.
          const file = target.files?.[0];
          if (file) changes.readFile(file);
          // Allows choosing the same file again.
          target.value = '';
        }}
      />
    </Box>
  );
}
