import RaceIcon from '@mui/icons-material/DirectionsRunRounded';
import { Box, Tab, Tabs } from '@mui/material';
import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { Participant } from '../../domain/generated/records';
import type { DrawerLayoutMode } from './participantDrawerModel';
import { ParticipantDrawerHeader } from './ParticipantDrawerHeader';
import { useParticipantDrawer } from './ParticipantDrawerProvider';
import { ParticipantDrawerRaceSection } from './ParticipantDrawerRaceSection';
import { useParticipantReads, type DrawerSection } from './useParticipantReads';

interface ParticipantDrawerContentProps {
  eventToken: string;
  participantToken: string;
  participantPreview: Participant | null;
  layoutMode: DrawerLayoutMode;
}

/** One participant: who it is, its data, its race and its passings. */
export const ParticipantDrawerContent = memo(function ParticipantDrawerContent(
  props: ParticipantDrawerContentProps,
) {
  const { layoutMode, ...shown } = props;
  const { t } = useTranslation();
  const { requestClose } = useParticipantDrawer();
  const [activeSection, setActiveSection] = useState<DrawerSection>('race');
  const editor = useParticipantReads({ ...shown, activeSection });

  return (
    <Box sx={{ height: 1, display: 'flex', flexDirection: 'column' }}>
      <ParticipantDrawerHeader
        participant={editor.participant}
        raceName={editor.race?.name}
        layoutMode={layoutMode}
        onClose={requestClose}
      />
      <Tabs
        variant="fullWidth"
        value={activeSection}
        onChange={(_event, section: DrawerSection) => setActiveSection(section)}
        sx={{ minHeight: 42, borderBottom: 1, borderColor: 'divider' }}
      >
        <Tab value="race" icon={<RaceIcon />} label={t('Race')} />
      </Tabs>
      <Box sx={{ flex: 1, minHeight: 0, overflowY: 'auto', p: 1.5 }}>
        <ParticipantDrawerRaceSection editor={editor} />
      </Box>
    </Box>
  );
});
