/*
 * Shows how far the event setup has come: a percentage with a progress bar, one tile per setup
 * area and the next suggested action. All of it is derived from the facts object on each render,
 * so the panel keeps no state and changes only when its parent passes new facts. The setup steps
 * model supplies the area list, titles, counts and suggestion, and the has flags in facts decide
 * which areas are complete.
 */
import Box from '@mui/material/Box';
import Divider from '@mui/material/Divider';
import LinearProgress from '@mui/material/LinearProgress';
import Stack from '@mui/material/Stack';
import { alpha, useTheme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { percentOf } from './guideCardModel';
import type { GuideFacts } from './guideFacts';
import { Overline, panelStyle, stepIcons } from './guideParts';
import { areaCounts, describeSteps, nextBestAction, SETUP_AREAS } from './setupStepsModel';

export function RaceReadiness({ facts }: { facts: GuideFacts }) {
  const { t } = useTranslation();
  const { palette } = useTheme();
  const counts = areaCounts(facts);
  const steps = describeSteps(facts, t);
  const next = nextBestAction(facts, t);
  const total = SETUP_AREAS.length;
  // Completion comes from the has flags and not from the number shown in a tile. An event with
  // only time trials has its segments area complete with zero segments.
  const count = SETUP_AREAS.filter((area) => facts.has[area]).length;
  // The division needs a non-empty area list. With three of five areas done, 300 / 5 gives 60,
  // which feeds both the label and the bar.
  const percent = percentOf(count, total);

  return (
    <Stack
      component="section"
      aria-label={t('Race readiness')}
      sx={{ ...panelStyle(), gap: 1, py: 1.5, gridColumn: '1 / -1' }}
    >
      <Stack direction="row" sx={{ alignItems: 'baseline', flexWrap: 'wrap', columnGap: 1.5 }}>
        <Typography component="h3" sx={{ fontWeight: 700 }}>
          {t('Race readiness')}
        </Typography>
        <Typography variant="body2" sx={{ flex: 1, color: 'text.secondary' }}>
          {t('Completed {{count}} of {{total}} setup areas', { count, total })}
        </Typography>
        <Typography sx={{ fontWeight: 700 }}>{percent}%</Typography>
      </Stack>
      <LinearProgress
        variant="determinate"
        value={percent}
        aria-label={t('Race readiness')}
        sx={{ height: 6, borderRadius: 1 }}
      />
      <Box
        component="ul"
        sx={{
          display: 'grid',
          gridTemplateColumns: 'repeat(auto-fit, minmax(170px, 1fr))',
          gap: 1,
          m: 0,
          p: 0,
        }}
      >
        {SETUP_AREAS.map((area) => {
          const Icon = stepIcons[area];
          // Read from the theme as a real colour value, because alpha below cannot parse a theme
          // key such as text.secondary. The same value colours the text and, at 12% opacity, the
          // tile behind it.
          const color = facts.has[area] ? palette.primary.light : palette.text.secondary;
          return (
            <Stack
              key={area}
              component="li"
              direction="row"
              sx={{
                alignItems: 'center',
                gap: 1,
                px: 1.25,
                py: 0.75,
                borderRadius: 2,
                typography: 'body2',
                color,
                bgcolor: alpha(color, 0.12),
              }}
            >
              <Icon fontSize="small" />
              <Box sx={{ flex: 1 }}>{steps[area].title}</Box>
              <strong>{counts[area]}</strong>
            </Stack>
          );
        })}
      </Box>
      <Divider />
      <Stack direction="row" sx={{ alignItems: 'baseline', flexWrap: 'wrap', columnGap: 1.5 }}>
        <Overline>{t('Next best action')}</Overline>
        <Typography sx={{ fontWeight: 700 }}>{next.title}</Typography>
        <Typography variant="body2" sx={{ width: 1, color: 'text.secondary' }}>
          {next.description}
        </Typography>
      </Stack>
    </Stack>
  );
}
