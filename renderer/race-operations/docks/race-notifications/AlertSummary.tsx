import { Box, Typography } from '@mui/material';
import { useTheme } from '@mui/material/styles';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { PexlaAction } from '../../../domain/generated/records';
import { LearnMore } from '../../../ui/dialogs/LearnMore';
import { ActionBadge, ActionFailure, ActionHeadline, ActionOrigin, TimeCaption } from './ActionParts';
import { alertGlow } from './alertGlow';
import { checkpointNames, pexlaActionColor, trimmed } from './pexlaActions';
import {
  BIND_PROMPT,
  emptyFeedText,
  keyOf,
  relativeTime,
  summaryText,
  viewOf,
  type RaceActions,
  type RaceNotificationsView,
} from './raceNotificationsModel';

const TICK_MS = 30_000;

interface AlertSummaryProps {
  alert: PexlaAction | undefined;
  read: RaceActions;
  view: RaceNotificationsView;
  isPulsing: boolean;
  onOpen: () => void;
}

/** Shown while the dock is collapsed. */
export function AlertSummary({ alert, read, view, isPulsing, onOpen }: AlertSummaryProps) {
  const theme = useTheme();
  const glow = alert && isPulsing && alertGlow(pexlaActionColor(alert, theme), 1.015);
  return (
    <Box
      onClick={onOpen}
      sx={[
        { mx: 1, mb: 1, p: 1, borderRadius: 2, cursor: 'pointer', bgcolor: 'action.hover' },
        glow ?? false,
      ]}
    >
      {!alert && read.noPexlaDevice ? <BindPrompt /> : <LatestAlert alert={alert} read={read} view={view} />}
    </Box>
  );
}

function BindPrompt() {
  const { t } = useTranslation();
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: 1 }}>
      <ActionBadge />
      <Typography variant="caption">
        {t(BIND_PROMPT)}{' '}
        <span onClick={(event) => event.stopPropagation()}>
          <LearnMore page="pexla" />
        </span>
      </Typography>
    </Box>
  );
}

function LatestAlert({ alert, read, view }: Pick<AlertSummaryProps, 'alert' | 'read' | 'view'>) {
  const { t } = useTranslation();
  const text = summaryText(alert, read, t);
  const hint = t(emptyFeedText(read, view));
  return (
    <>
      <Box sx={{ display: 'flex', mb: 0.25 }}>
        <Typography variant="caption" sx={{ color: 'text.secondary' }}>
          {t('Last alert')}
        </Typography>
        <TimeAgo key={alert && keyOf(alert)} timestamp={alert?.timestamp} />
      </Box>
      <ActionHeadline action={alert} text={text} hasChip={viewOf(alert) !== 'TEAM_CHAT'} />
      <Box sx={{ pl: 4 }}>
        {alert && <ActionOrigin judge={trimmed(alert.judge_name)} places={checkpointNames(alert)} />}
        {alert && <ActionFailure action={alert} />}
        {!alert && hint !== text && <Typography variant="caption">{hint}</Typography>}
      </Box>
    </>
  );
}

function TimeAgo({ timestamp }: { timestamp: string | null | undefined }) {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), TICK_MS);
    return () => clearInterval(timer);
  }, []);
  return <TimeCaption>{relativeTime(timestamp, now)}</TimeCaption>;
}
