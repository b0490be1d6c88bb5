import ArticleOutlined from '@mui/icons-material/ArticleOutlined';
import CloudOffOutlined from '@mui/icons-material/CloudOffOutlined';
import EventOutlined from '@mui/icons-material/EventOutlined';
import OpenInNew from '@mui/icons-material/OpenInNew';
import PlayCircleOutlined from '@mui/icons-material/PlayCircleOutlined';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import CircularProgress from '@mui/material/CircularProgress';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { format, isValid, parseISO } from 'date-fns';
import { useTranslation } from 'react-i18next';
import { settings } from '../../../settings';
import { CachedCoverImage } from './CachedCoverImage';
import { coverOf, type NewsItem } from './newsModel';
import { useNews } from './useNews';

const KINDS = {
  release: { action: 'Read release notes', icon: ArticleOutlined },
  video: { action: 'Watch video', icon: PlayCircleOutlined },
  tutorial: { action: 'Open tutorial', icon: ArticleOutlined },
  announcement: { action: 'Learn more', icon: EventOutlined },
};

const outsideLink = {
  size: 'small',
  variant: 'text',
  target: '_blank',
  rel: 'noopener noreferrer',
  endIcon: <OpenInNew />,
} as const;
const twoLines = {
  display: '-webkit-box',
  WebkitBoxOrient: 'vertical',
  WebkitLineClamp: 2,
  overflow: 'hidden',
};

export function NewsPanel() {
  const { t } = useTranslation();
  const { items, loading } = useNews();
  return (
    <Stack component="section" aria-label={t('What’s new')} spacing={2} sx={{ height: 1 }}>
      <div>
        <Typography variant="h6" component="h2">
          {t('What’s new')}
        </Typography>
        <Typography variant="body2" sx={{ color: 'text.secondary' }}>
          {t('Product updates, tutorials, and news from the Cloud')}
        </Typography>
      </div>
      <Stack spacing={1.5} sx={{ flex: { md: '1 1 0' }, minHeight: 200, overflowY: 'auto' }}>
        {items.map((item) => (
          <NewsCard key={item.id} item={item} />
        ))}
        {items.length === 0 && (
          <Stack
            spacing={1.5}
            sx={{
              flex: 1,
              alignItems: 'center',
              justifyContent: 'center',
              color: 'text.secondary',
              border: '1px dashed',
              borderColor: 'divider',
              borderRadius: 2,
            }}
          >
            {loading ? <CircularProgress size={24} color="inherit" /> : <CloudOffOutlined />}
            <Typography variant="body2">
              {loading ? t('Loading TVK news') : t('Cloud news not available at the moment')}
            </Typography>
          </Stack>
        )}
      </Stack>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'space-between' }}>
        <Typography variant="body2" sx={{ color: 'text.secondary' }}>
          {t('Looking for help?')}
        </Typography>
        <Button {...outsideLink} href={settings.helpUrl}>
          {t('Open Knowledge Base')}
        </Button>
      </Box>
    </Stack>
  );
}

function NewsCard({ item }: { item: NewsItem }) {
  const { t } = useTranslation();
  const { action, icon } = KINDS[item.kind];
  const date = parseISO(item.timestamp);
  return (
    <Box
      component="article"
      sx={{ display: 'flex', gap: 1.5, p: 1.5, borderRadius: 2, bgcolor: 'background.default' }}
    >
      <CachedCoverImage src={coverOf(item)} icon={icon} />
      <Box sx={{ minWidth: 0, overflowWrap: 'anywhere' }}>
        <Box sx={{ display: 'flex', alignItems: 'center', gap: 1, mb: 0.5 }}>
          <Chip size="small" label={t(item.meta)} sx={{ minWidth: 0 }} />
          <Typography variant="caption" noWrap sx={{ flexShrink: 0, color: 'text.secondary' }}>
            {isValid(date) ? format(date, 'd MMM yyyy') : t('Recently')}
          </Typography>
        </Box>
        <Typography variant="body2" sx={{ fontWeight: 700 }}>
          {t(item.title)}
        </Typography>
        <Typography variant="body2" sx={{ color: 'text.secondary', ...twoLines }}>
          {t(item.summary)}
        </Typography>
        {item.external_link && (
          <Button {...outsideLink} href={item.external_link} sx={{ ml: -0.5 }}>
            {t(action)}
          </Button>
        )}
      </Box>
    </Box>
  );
}
