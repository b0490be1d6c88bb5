/*
 * Offers the two ways to add participants, one at a time through a form or many from a list. Each
 * button sets its own flag, and each dialog resets its flag through its close callback. The two
 * dialogs sit outside the accordion, so folding it does not affect an open dialog.
 */
import ExpandMoreIcon from '@mui/icons-material/ExpandMore';
import PersonAddIcon from '@mui/icons-material/PersonAddAltOutlined';
import UploadFileIcon from '@mui/icons-material/UploadFileOutlined';
import { Accordion, AccordionDetails, AccordionSummary, Button, Tooltip } from '@mui/material';
import { Suspense, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { lazyComponent } from '../../ui/lazyComponent';
import { NewParticipantDialog } from '../new-participant/NewParticipantDialog';

/**
 * The import dialog's code is fetched on first use, which keeps it out of the initial load of the
 * menu.
 */
const ParticipantsImportDialog = lazyComponent(
  () => import('../import/ParticipantsImportDialog'),
  'ParticipantsImportDialog',
);

export function AddParticipantsPanel({ event_token }: { event_token: string }) {
  const { t } = useTranslation();
  const [isAdding, setIsAdding] = useState(false);
  // Decides whether the import dialog is mounted at all, so closing it discards its state. The new
  // participant dialog stays mounted and receives isAdding as its open prop. Suspense has no
  // fallback, so nothing shows while the import code loads.
  const [isImporting, setIsImporting] = useState(false);
  return (
    <>
      <Accordion disableGutters elevation={0} sx={{ m: 1.5, bgcolor: 'custom.modalBackground' }}>
        <AccordionSummary expandIcon={<ExpandMoreIcon />}>{t('Add participants')}</AccordionSummary>
        <AccordionDetails sx={{ display: 'grid', gap: 1 }}>
          <Tooltip describeChild title={t('New participant')} placement="right">
            <Button
              fullWidth
              size="small"
              variant="contained"
              startIcon={<PersonAddIcon />}
              onClick={() => setIsAdding(true)}
            >
              {t('Add New')}
            </Button>
          </Tooltip>
          <Tooltip describeChild title={t('New participants from list')} placement="right">
            <Button
              fullWidth
              size="small"
              variant="contained"
              startIcon={<UploadFileIcon />}
              onClick={() => setIsImporting(true)}
            >
              {t('Import list')}
            </Button>
          </Tooltip>
        </AccordionDetails>
      </Accordion>
      <NewParticipantDialog
        event_token={event_token}
        open={isAdding}
        handleClose={() => setIsAdding(false)}
      />
      <Suspense>
        {isImporting && (
          <ParticipantsImportDialog event_token={event_token} onClose={() => setIsImporting(false)} />
        )}
      </Suspense>
    </>
  );
}
