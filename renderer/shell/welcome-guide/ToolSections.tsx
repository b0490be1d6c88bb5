/*
 * Renders two groups of tool cards, one for preparing the event and one for following it once
 * timing runs. Card texts come from the tools model and the enabled state of the buttons from the
 * facts, so a card stays visible while its tool is unavailable. Most buttons open a tab or a
 * dialog directly. The simulation and the team cup need more: the first sets its target races
 * before its dialog opens, the second keeps an unsaved draft until it is saved or dismissed.
 */
import ConnectedTvOutlined from '@mui/icons-material/ConnectedTvOutlined';
import MapOutlined from '@mui/icons-material/MapOutlined';
import MyLocationOutlined from '@mui/icons-material/MyLocationOutlined';
import ScienceOutlined from '@mui/icons-material/ScienceOutlined';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { useRaceSimulationActions } from '../../data/simulation/RaceSimulationProvider';
import type { Race, TeamCup } from '../../domain/generated/records';
import { createDefaultTeamCup } from '../../domain/rules/teamCup';
import { useTeamCupChanges } from '../../results/team-cup-editor/useTeamCupChanges';
import { areaIcons } from '../../tabs/areaIcons';
import {
  openAgeGroups,
  openCourseDesigner,
  openGroups,
  openRaceLiveMap,
  openRaceResults,
  openTimeVisualization,
} from '../../tabs/openTabs';
import { lazyComponent } from '../../ui/lazyComponent';
import { LazyDialog } from '../../ui/LazyScreen';
import { showSuccessToast } from '../../ui/toasts/toasts';
import { DialogButton, GuideButton, RaceButton } from './guideButtons';
import { WelcomeGuideToolCard } from './GuideCards';
import { segmentsOf, type GuideFacts } from './guideFacts';
import { CardGrid, Overline, type GuidePalette } from './guideParts';
import { describeLiveTools, describeSetupTools } from './toolsModel';

const TeamCupEditorDialog = lazyComponent(
  () => import('../../results/team-cup-editor/TeamCupEditorDialog'),
  'TeamCupEditorDialog',
);

const ScreensKiosksManager = lazyComponent(
  () => import('../../screens/manager/ScreensKiosksManager'),
  'ScreensKiosksManager',
);

interface ToolsProps {
  event_token: string;
  facts: GuideFacts;
}

/**
 * Each tool has its own precondition. Age groups and groups can be opened at any time, a team cup
 * needs at least one race, and the course designer needs a classical race. The simulation also
 * needs segments, participants and an unpublished event without valid passings, which
 * isSimulationReady combines.
 */
export function SetupTools({ event_token, facts }: ToolsProps) {
  const { t } = useTranslation();
  // Only the actions are used here. This section renders no simulation dialog of its own, unlike
  // the team cup button.
  const simulation = useRaceSimulationActions();
  const tools = describeSetupTools(facts, t);

  function launchSimulation(): void {
    // Targets every race of the event, with one entry per race even if a race has no token. This
    // runs before openDialog, so the new targets are requested before the dialog is shown.
    simulation.updateConfig({ targetRaceTokens: facts.races.map(({ race_token }) => race_token ?? '') });
    simulation.openDialog();
  }

  return (
    <ToolSection
      palette="accent"
      overline={t('Additional features')}
      heading={t('Before the race starts')}
      text={t(
        'These tools become useful once your event structure is in place and help you prepare classifications, testing, and extra scoring formats.',
      )}
    >
      <WelcomeGuideToolCard content={tools.groups} icon={areaIcons.groups}>
        <GuideButton label={t('Open age groups')} onClick={() => openAgeGroups(t)} />
        <GuideButton label={t('Open groups')} outlined onClick={() => openGroups(t)} />
      </WelcomeGuideToolCard>
      <WelcomeGuideToolCard content={tools.teamCups} icon={areaIcons.teamCups}>
        <NewTeamCupButton event_token={event_token} races={facts.races} />
      </WelcomeGuideToolCard>
      <WelcomeGuideToolCard content={tools.course} icon={MapOutlined}>
        <GuideButton
          label={t('Open course designer')}
          disabled={!facts.hasClassicalRace}
          onClick={() => openCourseDesigner(t, event_token)}
        />
      </WelcomeGuideToolCard>
      <WelcomeGuideToolCard content={tools.simulation} icon={ScienceOutlined}>
        <GuideButton
          label={t('Launch simulation')}
          disabled={!facts.isSimulationReady}
          onClick={launchSimulation}
        />
      </WelcomeGuideToolCard>
    </ToolSection>
  );
}

/**
 * Results and analysis wait until a start time is reached or a valid passing exists. The tracking
 * button has no disabled prop because RaceButton disables itself when its race list is empty. The
 * same rule keeps analysis disabled in a started event without segments: its list holds only races
 * that have some, and the chosen race's segments are filtered again when the tab opens.
 */
export function LiveTools({ event_token, facts }: ToolsProps) {
  const { t } = useTranslation();
  const tools = describeLiveTools(facts, t);
  return (
    <ToolSection
      palette="primary"
      overline={t('Live follow-up')}
      heading={t('After the race started')}
      text={t(
        'Once timing is underway, these panels help you inspect the flow of the race and review outcomes.',
      )}
    >
      <WelcomeGuideToolCard palette="primary" content={tools.screens} icon={ConnectedTvOutlined}>
        <DialogButton label={t('Open screens manager')} disabled={!facts.has.races}>
          {({ open, handleClose }) => (
            <ScreensKiosksManager open={open} onClose={handleClose} eventToken={event_token} />
          )}
        </DialogButton>
      </WelcomeGuideToolCard>
      <WelcomeGuideToolCard palette="primary" content={tools.analysis} icon={areaIcons.segments}>
        <RaceButton
          label={t('Open analysis')}
          disabled={!facts.hasStarted}
          title={t('Choose a race to analyze')}
          races={facts.racesWithSegments}
          onChoose={(race) => openTimeVisualization(race, segmentsOf(race, facts.segments))}
        />
      </WelcomeGuideToolCard>
      <WelcomeGuideToolCard palette="primary" content={tools.tracking} icon={MyLocationOutlined}>
        <RaceButton
          label={t('Open predictive tracking')}
          title={t('Choose a race live map')}
          races={facts.trackableRaces}
          onChoose={openRaceLiveMap}
        />
      </WelcomeGuideToolCard>
      <WelcomeGuideToolCard palette="primary" content={tools.results} icon={areaIcons.results}>
        <RaceButton
          label={t('Open results')}
          disabled={!facts.hasStarted}
          title={t('Choose a race results view')}
          races={facts.races}
          onChoose={openRaceResults}
        />
      </WelcomeGuideToolCard>
    </ToolSection>
  );
}

interface ToolSectionProps {
  /**
   * Colours only the overline. The cards are passed in as children and take their own palette, so
   * a section's colour has to be changed in both places.
   */
  palette: GuidePalette;
  overline: string;
  heading: string;
  text: string;
  children: ReactNode;
}

/**
 * The common frame of both groups. The heading is an h2 in the document outline but is drawn in
 * the smaller h5 style, and the cards are laid out in four columns.
 */
function ToolSection({ palette, overline, heading, text, children }: ToolSectionProps) {
  return (
    <Box component="section" sx={{ mt: 1.5 }}>
      <Overline palette={palette}>{overline}</Overline>
      <Typography variant="h5" component="h2">
        {heading}
      </Typography>
      <Typography sx={{ mt: 0.5, mb: 2, color: 'text.secondary' }}>{text}</Typography>
      <CardGrid columns={4}>{children}</CardGrid>
    </Box>
  );
}

/**
 * A component of its own, so that opening or closing the editor re-renders just this button and
 * its dialog, not the whole section.
 */
function NewTeamCupButton({ event_token, races }: { event_token: string; races: readonly Race[] }) {
  const { t } = useTranslation();
  const { saveTeamCup } = useTeamCupChanges(event_token);
  // Holds the draft and also serves as the open flag: null means closed. Each click on the button
  // stores a fresh default cup, so values from a dismissed editor do not reach the next one.
  const [teamCup, setTeamCup] = useState<TeamCup | null>(null);
  // Derived and not stored separately, so the dialog cannot be open without a cup. On closing, the
  // editor gets open as false and teamCup as null in the same render.
  const open = teamCup !== null;

  /** If saving fails, the editor shows the error and stays open. */
  async function save(edited: TeamCup): Promise<void> {
    // Must be awaited. A rejection skips the toast and the closing below, leaves the draft in
    // place and reaches the editor through the promise that onSave returns.
    await saveTeamCup(edited);
    showSuccessToast('Team cup saved');
    // Closes the editor only after the save has succeeded, because clearing the draft is what
    // turns open to false.
    setTeamCup(null);
  }

  return (
    <>
      <GuideButton
        label={t('Create team cup')}
        disabled={races.length === 0}
        onClick={() => setTeamCup(createDefaultTeamCup())}
      />
      <LazyDialog open={open}>
        <TeamCupEditorDialog
          {...{ open, event_token, races, teamCup }}
          onClose={() => setTeamCup(null)}
          onSave={save}
        />
      </LazyDialog>
    </>
  );
}
