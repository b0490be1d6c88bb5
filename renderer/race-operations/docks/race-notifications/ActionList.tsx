import BellIcon from '@mui/icons-material/NotificationsRounded';
import { Stack, Typography } from '@mui/material';
import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { LearnMore } from '../../../ui/dialogs/LearnMore';
import { PexlaActionCard } from './PexlaActionCard';
import {
  actionsOfView,
  keyOf,
  placeholderText,
  type RaceActions,
  type RaceNotificationsView,
} from './raceNotificationsModel';
import { TeamChatBubble } from './TeamChatBubble';

interface ActionListProps {
  read: RaceActions;
  view: RaceNotificationsView;
  isPulsing: boolean;
}

export function ActionList({ read, view, isPulsing }: ActionListProps) {
  const { t } = useTranslation();
  const list = useRef<HTMLDivElement>(null);
  const actions = actionsOfView(read.actions, view);
  const lastMessage = view === 'TEAM_CHAT' ? actions.map(keyOf).at(-1) : undefined;
  useEffect(() => {
    if (lastMessage) list.current?.scrollTo({ top: list.current.scrollHeight, behavior: 'smooth' });
  }, [lastMessage]);

  const placeholder = placeholderText(read, view);
  if (placeholder) {
    return (
      <Stack sx={{ flex: 1, gap: 1, px: 3, alignItems: 'center', justifyContent: 'center' }}>
        <BellIcon color={read.failed ? 'error' : 'disabled'} />
        <Typography variant="body2" sx={{ color: 'text.secondary', textAlign: 'center' }}>
          {t(placeholder)} {read.noPexlaDevice && <LearnMore page="pexla" />}
        </Typography>
      </Stack>
    );
  }
  return (
    <Stack
      ref={list}
      role="log"
      tabIndex={0}
      sx={{ flex: 1, minHeight: 0, gap: 1, p: 1, overflow: 'hidden auto' }}
    >
      {actions.map((action, index) =>
        view === 'TEAM_CHAT' ? (
          <TeamChatBubble key={keyOf(action)} action={action} />
        ) : (
          <PexlaActionCard key={keyOf(action)} action={action} isGlowing={isPulsing && index === 0} />
        ),
      )}
    </Stack>
  );
}
