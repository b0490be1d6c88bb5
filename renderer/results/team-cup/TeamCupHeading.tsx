/*
 * Builds the title card at the top of the team cup view. The name and scoring mode come from the
 * facts and the tile texts from the description, so the card can be drawn while the cup itself is
 * still null; the tiles wait for the cup. The children are placed in the card's action area.
 */
import FemaleIcon from '@mui/icons-material/Female';
import FlagIcon from '@mui/icons-material/FlagOutlined';
import ListIcon from '@mui/icons-material/FormatListNumbered';
import MaleIcon from '@mui/icons-material/Male';
import BestIcon from '@mui/icons-material/StarOutlined';
import TimeIcon from '@mui/icons-material/TimerOutlined';
import MixedIcon from '@mui/icons-material/Wc';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { TeamCup } from '../../domain/generated/records';
import { PanelTitleCard, type PanelStat } from '../../grids/panels/PanelTitleCard';
import { settings } from '../../settings';
import { areaIcons } from '../../tabs/areaIcons';
import type { CupFacts, describeCup } from './teamCupModel';

interface TeamCupHeadingProps {
  cup: TeamCup | null;
  facts: CupFacts;
  description: ReturnType<typeof describeCup>;
  raceNames: readonly string[];
  children: ReactNode;
}

export function TeamCupHeading({ cup, facts, description, raceNames, children }: TeamCupHeadingProps) {
  const { t } = useTranslation();
  const { races, composition, bestOf, scoring } = description;
  const type = cup?.teamRules?.type;
  // Everything except MALE and FEMALE gets the mixed icon, including a null cup or a cup without
  // team rules.
  const CompositionIcon = type === 'MALE' ? MaleIcon : type === 'FEMALE' ? FemaleIcon : MixedIcon;
  const ScoringIcon = facts.scoring.mode === 'TIME' ? TimeIcon : ListIcon;
  // Only a null value removes a tile in the filter below. With bestOf null and the other three
  // values set, three tiles remain, while 0 or an empty text would keep its tile.
  const stats: PanelStat[] = [
    { label: t('Selected races'), value: races, tooltip: raceNames.join(', '), icon: <FlagIcon /> },
    { label: t('Composition'), value: composition, icon: <CompositionIcon /> },
    { label: t('Best of'), value: bestOf, tone: 'primary', icon: <BestIcon /> },
    { label: t('Scoring'), value: scoring, tone: 'secondary', icon: <ScoringIcon /> },
  ];

  return (
    <PanelTitleCard
      fillsRow
      icon={<areaIcons.teamCups />}
      eyebrow={t('Team cup')}
      title={facts.name}
      subtitle={t('Rankings and team contributions across selected races')}
      helpContent={t('Team Cup view shows rankings and details for teams that qualify under the cup rules.')}
      helpLink={`${settings.helpUrl}/team-cup-scoring`}
      helpLinkText={t('Learn more')}
      stats={cup ? stats.filter(({ value }) => value !== null) : []}
      actions={children}
    />
  );
}
