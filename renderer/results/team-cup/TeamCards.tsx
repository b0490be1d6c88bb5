import { Box, Button, Typography } from '@mui/material';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TeamOverviewCard, type TeamOverviewCardProps } from './TeamOverviewCard';

/** A corporate run can have thousands of teams, which are too many to render on each refresh. */
const CARDS_PER_STEP = 60;

interface TeamCardsProps {
  title: string;
  /** Shown if there are no cards. If this text is missing too, the title is hidden. */
  emptyText?: string;
  cards: readonly TeamOverviewCardProps[];
}

export function TeamCards({ title, emptyText, cards }: TeamCardsProps) {
  const { t } = useTranslation();
  const [shownCount, setShownCount] = useState(CARDS_PER_STEP);
  const more = Math.min(shownCount, cards.length - shownCount);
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
        {cards.slice(0, shownCount).map((card) => (
          <TeamOverviewCard key={card.team.teamId} {...card} />
        ))}
      </Box>
      {more > 0 && (
        <Button onClick={() => setShownCount(shownCount + more)}>
          {t('Show {{count}} more', { count: more })}
        </Button>
      )}
    </>
  );
}
