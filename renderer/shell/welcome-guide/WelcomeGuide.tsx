/*
 * Lays out the start page of an event: a header with the readiness panels, then the setup steps
 * and the tools for before and after the start. The facts are read once here and handed down, so
 * all panels agree on the state of the event within a render. None of the panels reports back to
 * this component; a change shows up when the facts hook delivers new values.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Stack from '@mui/material/Stack';
import { useTheme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { CloudReadiness } from './CloudReadiness';
import { panelStyle } from './guideParts';
import { RaceReadiness } from './RaceReadiness';
import { SetupChecklist } from './SetupChecklist';
import { SETUP_AREAS } from './setupStepsModel';
import { LiveTools, SetupTools } from './ToolSections';
import { useGuideFacts } from './useGuideFacts';

interface WelcomeGuideProps {
  event_token: string;
  /**
   * Passed on only to the setup checklist, which needs it for the device pickers.
   */
  company_api_token: string;
}

/** In pixels. Lets the last buttons scroll clear of the dock and the notices. */
const BOTTOM_PADDING = 120;

export function WelcomeGuide({ event_token, company_api_token }: WelcomeGuideProps) {
  const { t } = useTranslation();
  const { palette } = useTheme();
  const facts = useGuideFacts(event_token);
  // Uses the same areas and flags as the race readiness panel, so the chip changes to ready
  // exactly when that panel counts all areas as completed.
  const isReady = SETUP_AREAS.every((area) => facts.has[area]);
  // The props that the cloud panel, the checklist and both tool sections have in common.
  const event = { event_token, facts };

  return (
    <Stack sx={{ maxWidth: 1440, mx: 'auto', gap: 2, pb: `${BOTTOM_PADDING}px` }}>
      <Box
        sx={{
          ...panelStyle(palette.primary.main),
          display: 'grid',
          gap: 2,
          gridTemplateColumns: { xs: '1fr', md: '1fr 360px' },
        }}
      >
        <Stack sx={{ alignItems: 'flex-start', justifyContent: 'center', gap: 1.5, px: 1 }}>
          <Chip
            size="small"
            color={isReady ? 'success' : 'default'}
            label={isReady ? t('Ready for timing') : t('Setup in progress')}
            sx={{ fontWeight: 700 }}
          />
          <Typography variant="h4" component="h2">
            {t('Welcome to your new event')}
          </Typography>
          <Typography sx={{ maxWidth: 760, color: 'text.secondary' }}>
            {t(
              'TVK events are built in layers: checkpoints first, then races, then segments. Add participants once races exist, connect devices to checkpoints before timing, and then open the race dashboard to run the event live.',
            )}
          </Typography>
        </Stack>
        <CloudReadiness {...event} />
        <RaceReadiness facts={facts} />
      </Box>
      <SetupChecklist {...event} company_api_token={company_api_token} />
      <SetupTools {...event} />
      <LiveTools {...event} />
    </Stack>
  );
}
