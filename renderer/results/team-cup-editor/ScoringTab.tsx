import { Box, Button, MenuItem, TextField, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import type { TeamCupScoringRules } from '../../domain/generated/records';
import {
  AGGREGATION_LABELS,
  scoringOf,
  TEAM_CUP_TIE_BREAKERS,
  type TeamCupTieBreaker,
} from '../../domain/rules/teamCup';
import { FieldRow, TeamCupEditorSection, Toggles } from './editorParts';
import { withRules } from './teamCupEditorModel';
import type { TeamCupEditor } from './useTeamCupEditor';

const MODES = { POSITION: 'Position based', POINTS_TABLE: 'Points table', TIME: 'Time based' };
const RANK_SOURCES = { GLOBAL: 'Global rank', GENDER: 'Gender rank', AGE_GROUP: 'Age-group rank' };
const NO_TIE_BREAKER = 'NONE';
const TIE_BREAKERS: Record<TeamCupTieBreaker, string> = {
  BEST_INDIVIDUAL: 'Best individual position',
  BEST_NEXT_SCORER: 'Better next scoring member',
  MOST_FINISHERS: 'Highest number of finishers',
  TOTAL_TIME: 'Lowest total time of best members',
  HEAD_TO_HEAD: 'Head-to-head comparison',
};

export function ScoringTab({ editor: { form, setForm, setTableOpen } }: { editor: TeamCupEditor }) {
  const { t } = useTranslation();
  const { mode, rankSource, timeAggregation } = scoringOf(form.scoringRules);
  const change = (rules: TeamCupScoringRules) => setForm(withRules(form, 'scoringRules', rules));
  const tieBreaker = form.tieBreakers?.[0];

  return (
    <>
      <TeamCupEditorSection
        title="Scoring model"
        subtitle="Configure position, points-table, or time-based rules."
      >
        <Toggles labels={MODES} value={mode} onChange={(mode) => change({ mode })} />
        {mode === 'TIME' ? (
          <Toggles
            labels={AGGREGATION_LABELS}
            value={timeAggregation}
            onChange={(timeAggregation) => change({ timeAggregation })}
          />
        ) : (
          <Toggles
            labels={RANK_SOURCES}
            value={rankSource}
            onChange={(rankSource) => change({ rankSource })}
          />
        )}
        {mode === 'POINTS_TABLE' && (
          <FieldRow>
            <Typography variant="body2" sx={{ flex: 1, color: 'text.secondary' }}>
              {t('Open the points table to edit scoring values.')}
            </Typography>
            <Button size="small" onClick={() => setTableOpen(true)}>
              {t('Edit points table')}
            </Button>
          </FieldRow>
        )}
      </TeamCupEditorSection>
      <TeamCupEditorSection
        title="Tie-breaking rules"
        subtitle="Standard tie-breakers applied in ranking calculations."
      >
        <FieldRow>
          <TextField
            select
            size="small"
            label={t('Select tie-breaker')}
            value={tieBreaker ?? NO_TIE_BREAKER}
            onChange={({ target: { value } }) =>
              setForm({ ...form, tieBreakers: value === NO_TIE_BREAKER ? [] : [value] })
            }
            sx={{ flex: 1, minWidth: 0 }}
          >
            <MenuItem value={NO_TIE_BREAKER}>{t('cups.noTieBreaker')}</MenuItem>
            {TEAM_CUP_TIE_BREAKERS.map((value) => (
              <MenuItem key={value} value={value}>
                {t(TIE_BREAKERS[value])}
              </MenuItem>
            ))}
          </TextField>
          <Box
            sx={{ flex: 1, p: 1, border: 1, borderColor: 'divider', borderRadius: 1, typography: 'body2' }}
          >
            {t(tieBreaker ?? 'Teams with equal points will tie.')}
          </Box>
        </FieldRow>
      </TeamCupEditorSection>
    </>
  );
}
