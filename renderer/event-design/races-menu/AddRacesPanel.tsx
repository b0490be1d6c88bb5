/*
 * Renders a collapsible panel with one button for a classical race and one for a laps or
 * time-trial race. The panel creates nothing itself: a click only runs the matching callback, and
 * the parent decides what happens next.
 */
import ExpandMore from '@mui/icons-material/ExpandMore';
import Accordion from '@mui/material/Accordion';
import AccordionDetails from '@mui/material/AccordionDetails';
import AccordionSummary from '@mui/material/AccordionSummary';
import Button from '@mui/material/Button';
import Tooltip from '@mui/material/Tooltip';
import { useTranslation } from 'react-i18next';
import { raceIcon } from '../../ui/menus/raceIcon';

/**
 * Both icons are resolved once at module load, so React sees the same component type in each
 * render and can keep the mounted icon.
 */
const ClassicalIcon = raceIcon('CLASSICAL');
const LapsIcon = raceIcon('TIME_TRIAL');

interface AddRacesPanelProps {
  onAddClassical: () => void;
  onAddLaps: () => void;
}

/**
 * The tooltips use describeChild, so their text is attached as a description while the aria-label
 * stays the accessible name of the button.
 */
export function AddRacesPanel({ onAddClassical, onAddLaps }: AddRacesPanelProps) {
  const { t } = useTranslation();
  return (
    <Accordion disableGutters elevation={0} sx={{ m: 1.5, bgcolor: 'custom.modalBackground' }}>
      <AccordionSummary expandIcon={<ExpandMore />}>{t('Add races')}</AccordionSummary>
      <AccordionDetails sx={{ display: 'grid', gap: 1 }}>
        <Tooltip describeChild title={t('Classical start → finish v2')} placement="right">
          <Button
            fullWidth
            variant="contained"
            startIcon={<ClassicalIcon />}
            aria-label={t('Create classical race')}
            onClick={onAddClassical}
          >
            {t('Classical')}
          </Button>
        </Tooltip>
        <Tooltip describeChild title={t('Fixed laps or time-trial')} placement="right">
          <Button
            fullWidth
            variant="contained"
            startIcon={<LapsIcon />}
            aria-label={t('Create TT/Laps race')}
            onClick={onAddLaps}
          >
            {t('Laps / TT')}
          </Button>
        </Tooltip>
      </AccordionDetails>
    </Accordion>
  );
}
