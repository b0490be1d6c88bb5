/*
 * Draws one team as a card with its name, member count, gender counts and, where given, an
 * exclusion switch and a warning. The card has no state of its own: the tone, reasons and click
 * action come from the caller, and the switch position is read from the shared exclusions. The
 * main area is a button with a tooltip that previews the members, and the switch and warning lie
 * beside it so that using them does not trigger the card's click.
 */
import FemaleIcon from '@mui/icons-material/Female';
import MaleIcon from '@mui/icons-material/Male';
import WarningIcon from '@mui/icons-material/WarningAmberRounded';
import { alpha, Box, ButtonBase, Switch, Tooltip, Typography, type Theme } from '@mui/material';
import { useTranslation } from 'react-i18next';
import type { GenderCounts, TeamEligibilityReason } from '../../domain/results/teamCupRosters';
import type { MemberProfile, TeamCupTeamEntry } from '../../domain/results/teamCupStandings';
import { teamNameKey } from '../../domain/rules/teamCup';
import { memberText, reasonText } from './teamCupModel';
import type { TeamExclusions } from './useTeamCupActions';

/**
 * Keeps the tooltip short; the remaining members are only counted.
 */
const MEMBERS_IN_TOOLTIP = 10;

type Tone = 'primary' | 'success';

export interface TeamOverviewCardProps {
  team: TeamCupTeamEntry;
  /**
   * Without a tone the card gets the neutral border and background.
   */
  tone?: Tone;
  reasons?: readonly TeamEligibilityReason[];
  /** If missing, the card does not offer to exclude the team. */
  exclusions?: TeamExclusions | null;
  /**
   * If missing, the main area is a disabled button.
   */
  onClick?: () => void;
}

/**
 * Returns a function because the colours depend on the theme, which the sx prop passes in when it
 * resolves the style.
 */
const cardStyle =
  (tone: Tone | undefined) =>
  ({ palette }: Theme) => ({
    display: 'flex',
    alignItems: 'center',
    pr: 1,
    border: 1,
    borderRadius: 1,
    borderColor: tone ? alpha(palette[tone].main, 0.5) : 'divider',
    bgcolor: tone ? alpha(palette[tone].main, 0.12) : alpha('#fff', 0.03),
    transition: 'transform 150ms',
    '&:hover': { transform: 'translateY(-1px)' },
  });

export function TeamOverviewCard({ team, tone, reasons = [], exclusions, onClick }: TeamOverviewCardProps) {
  const { t } = useTranslation();
  const { teamName, stats } = team;
  // One line for each reason; the tooltip's pre-line style keeps the line breaks. Without reasons
  // the text is empty, and the warning icon is left out.
  const warning = reasons.map((reason) => reasonText(reason, t)).join('\n');

  return (
    <Box role="listitem" sx={cardStyle(tone)}>
      <Tooltip
        describeChild
        enterDelay={600}
        title={stats.rosterCount > 0 && <Members members={stats.memberProfiles} />}
      >
        <ButtonBase
          focusRipple
          disabled={!onClick}
          onClick={onClick}
          sx={{ flex: 1, minWidth: 0, display: 'block', p: 1, textAlign: 'left' }}
        >
          <Box component="span" sx={{ display: 'flex', alignItems: 'baseline', gap: 1 }}>
            <Typography component="span" variant="body2" noWrap title={teamName} sx={{ fontWeight: 700 }}>
              {teamName}
            </Typography>
            <Typography variant="caption" sx={{ color: 'text.secondary', flexShrink: 0 }}>
              {stats.rosterCount} {t('members')}
            </Typography>
          </Box>
          <Genders {...stats.genderCounts} />
        </ButtonBase>
      </Tooltip>
      {exclusions && <ExclusionSwitch teamName={teamName} exclusions={exclusions} />}
      {warning && (
        <Tooltip title={warning} slotProps={{ tooltip: { sx: { whiteSpace: 'pre-line' } } }}>
          <WarningIcon role="img" aria-hidden={false} tabIndex={0} color="warning" fontSize="small" />
        </Tooltip>
      )}
    </Box>
  );
}

/**
 * Groups with a count of 0 are omitted. The minimum height keeps the line in place when all three
 * are 0, so cards do not differ in height.
 */
function Genders({ male, female, other }: GenderCounts) {
  const { t } = useTranslation();
  return (
    <Typography
      variant="caption"
      sx={{ display: 'flex', alignItems: 'center', gap: 0.5, minHeight: 20, color: 'text.secondary' }}
    >
      {male > 0 && (
        <>
          <MaleIcon titleAccess={t('Male')} fontSize="inherit" /> <span>{male}</span>
        </>
      )}
      {female > 0 && (
        <>
          <FemaleIcon titleAccess={t('Female')} fontSize="inherit" /> <span>{female}</span>
        </>
      )}
      {other > 0 && <span>{`${t('Other')}: ${other}`}</span>}
    </Typography>
  );
}

function Members({ members }: { members: readonly MemberProfile[] }) {
  const { t } = useTranslation();
  // For 13 members the tooltip lists 10 and adds that there are 3 more. For 10 or fewer the count
  // is 0 or negative, and the last line is left out.
  const count = members.length - MEMBERS_IN_TOOLTIP;
  return (
    <>
      <strong>{t('Participants')}</strong>
      {members.slice(0, MEMBERS_IN_TOOLTIP).map((member, index) => (
        <div key={index}>{memberText(member)}</div>
      ))}
      {count > 0 && t('and {{count}} more', { count })}
    </>
  );
}

/**
 * Passes the requested position to onToggleTeamExclusion and stores nothing, so the switch moves
 * only when excludedTeamIds changes. It is disabled during an update, which prevents a second
 * change from starting before the first has ended.
 */
function ExclusionSwitch({ teamName, exclusions }: { teamName: string; exclusions: TeamExclusions }) {
  const { t } = useTranslation();
  // Both sides go through teamNameKey, so names are compared by their key and not letter by
  // letter. A stored name still matches if it is written differently but gives the same key.
  const isExcluded = exclusions.excludedTeamIds.map(teamNameKey).includes(teamNameKey(teamName));
  // The span receives the pointer events for the tooltip, because a disabled switch does not fire
  // them.
  return (
    <Tooltip describeChild title={t(isExcluded ? 'Excluded manually' : 'Exclude from classification')}>
      <span>
        <Switch
          size="small"
          checked={isExcluded}
          disabled={exclusions.isUpdatingTeamExclusions}
          onChange={(_event, checked) => exclusions.onToggleTeamExclusion(teamName, checked)}
          slotProps={{ input: { role: 'switch', 'aria-label': t('Exclude team') } }}
        />
      </span>
    </Tooltip>
  );
}
