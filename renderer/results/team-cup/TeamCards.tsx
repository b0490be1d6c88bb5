import { Box, Button, Typography } from '@mui/material';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TeamOverviewCard, type TeamOverviewCardProps } from './TeamOverviewCard';

/** A company run has thousands of teams, and all cards are drawn again with every refresh. */
const CARDS_AT_A_TIME = 60;

interface TeamCardsProps {
  title: string;
  /** Without it, an empty list is left out. */
  emptyText?: string;
  cards: readonly TeamOverviewCardProps[];
}

export function TeamCards({ title, emptyText, cards }: TeamCardsProps) {
  const { t } = useTranslation();
  const [listed, setListed] = useState(CARDS_AT_A_TIME);
  const more = Math.min(listed, cards.length - listed);
  if (cards.length === 0 && !emptyText) return null;

  return (
    <>
      <Typography variant="subtitle2" component="h3" sx={{ mt: 1.5, mb: 1 }}>
        {title}
      </Typography>
      {cards.length === 0 && (
        <Typography variant="body2" sx={{ color: 'text.secondary' }}>
          {emptyText}
        </Typography>
      )}
      <Box
        role="list"
        aria-label={title}
        sx={{ display: 'grid', gridTemplateColumns: 'repeat(auto-fill, minmax(260px, 1fr))', gap: 1 }}
      >
        {cards.slice(0, listed).map((card) => (
          <TeamOverviewCard key={card.team.teamId} {...card} />
        ))}
      </Box>
      {more > 0 && (
        <Button onClick={() => setListed(listed + more)}>{t('Show {{count}} more', { count: more })}</Button>
      )}
    </>
  );
}
