import TrophyIcon from '@mui/icons-material/EmojiEventsRounded';
import CollapseIcon from '@mui/icons-material/KeyboardArrowUpRounded';
import ExcludedIcon from '@mui/icons-material/PersonOffRounded';
import {
  Box,
  ButtonBase,
  Card,
  Chip,
  Collapse,
  Divider,
  FormControlLabel,
  MenuItem,
  Switch,
  Tab,
  Tabs,
  TextField,
  Tooltip,
  Typography,
} from '@mui/material';
import { useTranslation } from 'react-i18next';
import {
  formatGroupOverrideNote,
  formatGroupRankedByLabel,
  formatRankedBySegmentLabel,
} from '../../domain/results/competitionRanking';
import { PODIUM_TOP_N_OPTIONS } from '../../domain/results/podiumPlaces';
import type { PodiumSettings } from '../../domain/results/podiumSettings';
import { SCOPE_TO_LABEL, type RankingScope } from '../../domain/results/rankingScopes';
import { isTimeTrialRace } from '../../domain/stores/raceResultsStore';
import { LoadingRow } from '../shared/ViewStates';
import { PodiumExportMenu } from './PodiumExportMenu';
import { PodiumGrid } from './PodiumGrid';
import { PodiumGroupTabs } from './PodiumGroupTabs';
import { usePodiums, type Podiums, type PodiumsProps } from './usePodiums';

interface PodiumsWidgetProps extends PodiumsProps {
  isSaving: boolean;
  /** The panel around this widget shows the error. */
  hasFailed: boolean;
  onSettingsChange: (change: Partial<PodiumSettings>) => void;
}

type PartProps = PodiumsWidgetProps & { podiums: Podiums };

export function PodiumsWidget(props: PodiumsWidgetProps) {
  const { t } = useTranslation();
  const podiums = usePodiums(props);
  const { isCollapsed } = podiums;
  const part = { ...props, podiums };

  return (
    <Card component="section" variant="outlined" sx={{ px: 1.5, pt: 0.5, bgcolor: 'custom.modalBackground' }}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 1, minHeight: 52 }}>
        <TrophyIcon sx={{ color: 'custom.accent' }} />
        <Typography component="h2" sx={{ fontWeight: 700, mr: 1 }}>
          {t('Podiums')}
        </Typography>
        {isCollapsed ? <PodiumChips {...part} /> : <PodiumControls {...part} />}
      </Box>
      <Collapse in={!isCollapsed} timeout={500}>
        <PodiumBody {...part} />
      </Collapse>
      <ButtonBase
        aria-label={isCollapsed ? t('Expand podiums widget') : t('Collapse podiums widget')}
        onClick={podiums.toggle}
        sx={{
          display: 'flex',
          width: 48,
          mx: 'auto',
          my: 0.5,
          borderRadius: 3,
          border: 1,
          borderColor: 'divider',
        }}
      >
        <CollapseIcon
          fontSize="small"
          sx={{ rotate: isCollapsed ? '180deg' : '0deg', transition: 'rotate 500ms' }}
        />
      </ButtonBase>
    </Card>
  );
}

function PodiumChips({ podiums: { rows, scope, groupKey, overridden, isPending }, settings }: PartProps) {
  const { t } = useTranslation();
  if (rows.length === 0 && !isPending) return <Chip size="small" label={t('No finishers')} />;
  return (
    <>
      <Chip size="small" label={t(SCOPE_TO_LABEL[scope])} />
      <Chip size="small" label={`${t('Top')} ${settings.top_n}`} />
      {groupKey && <Chip size="small" label={groupKey} />}
      {overridden && (
        <Chip size="small" variant="outlined" label={formatRankedBySegmentLabel(overridden, t)} />
      )}
    </>
  );
}

function PodiumControls({ podiums, settings, isSaving, onSettingsChange }: PartProps) {
  const { t } = useTranslation();
  const excluded = (
    <Tooltip describeChild title={t('Gender winners excluded from age group podiums')}>
      <ExcludedIcon color="warning" sx={{ fontSize: 16, ml: 0.5 }} />
    </Tooltip>
  );
  return (
    <>
      <Tabs
        aria-label={t('Podiums')}
        variant="scrollable"
        value={podiums.scopes.length > 0 && podiums.scope}
        onChange={(_, scope: RankingScope) => podiums.chooseScope(scope)}
        sx={{ flex: 1, '& .MuiTab-root': { minHeight: 48 } }}
      >
        {podiums.scopes.map((scope) => (
          <Tab
            key={scope}
            value={scope}
            label={t(SCOPE_TO_LABEL[scope])}
            icon={scope === 'GENDER' && podiums.excludesWinners ? excluded : undefined}
            iconPosition="end"
          />
        ))}
      </Tabs>
      <TextField
        select
        size="small"
        label={t('Top')}
        value={settings.top_n}
        disabled={isSaving}
        onChange={({ target }) => onSettingsChange({ top_n: Number(target.value) })}
        sx={{ width: 80, flexShrink: 0 }}
      >
        {PODIUM_TOP_N_OPTIONS.map((size) => (
          <MenuItem key={size} value={size}>
            {size}
          </MenuItem>
        ))}
      </TextField>
      <PodiumExportMenu podiums={podiums} />
    </>
  );
}

function PodiumBody({ podiums, race, settings, isSaving, hasFailed, onSettingsChange }: PartProps) {
  const { t } = useTranslation();
  const { scope, rows, overridden } = podiums;
  if (podiums.isPending) return hasFailed ? null : <LoadingRow text={t('Loading results…')} height={200} />;
  return (
    <>
      {podiums.groups.length > 0 && <PodiumGroupTabs key={scope} podiums={podiums} />}
      {scope === 'GENDER' && (
        <FormControlLabel
          label={t('Exclude winners from age group podiums')}
          disabled={isSaving}
          control={
            <Switch
              size="small"
              checked={settings.exclude_winners}
              onChange={(_, exclude_winners) => onSettingsChange({ exclude_winners })}
            />
          }
          slotProps={{ typography: { variant: 'body2' } }}
          sx={{ m: 0.75, gap: 0.5 }}
        />
      )}
      {scope === 'AGE_GROUP' && podiums.excludesWinners && (
        <Typography
          variant="body2"
          sx={{ display: 'flex', alignItems: 'center', gap: 0.75, m: 1, color: 'warning.main' }}
        >
          <ExcludedIcon fontSize="small" />
          {t('Gender winners excluded from age group podiums')}
        </Typography>
      )}
      {overridden && (
        <Tooltip describeChild title={formatGroupOverrideNote(overridden, t)}>
          <Chip
            size="small"
            variant="outlined"
            label={formatGroupRankedByLabel(overridden, t)}
            sx={{ m: 1 }}
          />
        </Tooltip>
      )}
      <Divider sx={{ mb: 1 }} />
      {rows.length > 0 ? (
        <PodiumGrid rows={rows} isTimeTrial={isTimeTrialRace(race)} />
      ) : (
        <Typography color="textSecondary" sx={{ p: 2, textAlign: 'center' }}>
          {t('No finishers to show for this podium')}
        </Typography>
      )}
    </>
  );
}
