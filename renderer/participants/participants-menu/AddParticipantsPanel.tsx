import ExpandMoreIcon from '@mui/icons-material/ExpandMore';
import PersonAddIcon from '@mui/icons-material/PersonAddAltOutlined';
import { Accordion, AccordionDetails, AccordionSummary, Button, Tooltip } from '@mui/material';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { NewParticipantDialog } from '../new-participant/NewParticipantDialog';

export function AddParticipantsPanel({ event_token }: { event_token: string }) {
  const { t } = useTranslation();
  const [isAdding, setIsAdding] = useState(false);
  return (
    <>
      <Accordion disableGutters elevation={0} sx={{ m: 1.5, bgcolor: 'custom.modalBackground' }}>
        <AccordionSummary expandIcon={<ExpandMoreIcon />}>{t('Add participants')}</AccordionSummary>
        <AccordionDetails>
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
        </AccordionDetails>
      </Accordion>
      <NewParticipantDialog
        event_token={event_token}
        open={isAdding}
        handleClose={() => setIsAdding(false)}
      />
    </>
  );
}
