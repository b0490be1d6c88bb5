import type { SvgIconComponent } from '@mui/icons-material';
import CloudOffOutlined from '@mui/icons-material/CloudOffOutlined';
import CloudOutlined from '@mui/icons-material/CloudOutlined';
import DeleteOutlined from '@mui/icons-material/DeleteOutlined';
import KeyOutlined from '@mui/icons-material/KeyOutlined';
import LinkOutlined from '@mui/icons-material/LinkOutlined';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import Link from '@mui/material/Link';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { useState, type MouseEvent } from 'react';
import { useTranslation } from 'react-i18next';
import type { EventScreen } from '../../domain/generated/records';
import { copyText } from '../../ui/copyText';
import { unlessDoubleClick } from '../../ui/dialogs/unlessDoubleClick';
import { DockButton } from '../../ui/docks/DockTitleBar';
import { showErrorToast, showInfoToast } from '../../ui/toasts/toasts';
import { screenHeadline } from '../screenNames';
import type { EventLists } from './screenFormModel';
import { accessCodeLine, launchDetails, optionLabelsOf, type ScreenLinks } from './screenListModel';

const MAX_CHIPS = 4;

interface ScreenListEntryProps {
  screen: EventScreen;
  event: EventLists;
  links: ScreenLinks;
  isSwitching: boolean;
  onSwitchCloud: () => void;
  onDelete: () => void;
}

const stopPropagation = (event: MouseEvent) => event.stopPropagation();

/** Clicking a screen in the list copies its links and access code. */
export function ScreenListEntry({
  screen,
  event,
  links,
  isSwitching,
  onSwitchCloud,
  onDelete,
}: ScreenListEntryProps) {
  const { t } = useTranslation();
  const [isConfirming, setIsConfirming] = useState(false);

  async function copy(): Promise<void> {
    if (await copyText(launchDetails(screen, links, t)))
      showInfoToast('Screen or kiosk info copied to clipboard');
    else showErrorToast(null);
  }

  return (
    <Box
      component="li"
      tabIndex={0}
      onClick={() => void copy()}
      onKeyDown={({ key, target, currentTarget }) =>
        key === 'Enter' && target === currentTarget && void copy()
      }
      onMouseLeave={() => setIsConfirming(false)}
      sx={entryStyle}
    >
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 1 }}>
        <Typography variant="body2" sx={{ flex: 1, fontWeight: 600 }}>
          {screenHeadline(screen, event.races, t)}
        </Typography>
        <Box
          className="actions"
          onClick={stopPropagation}
          sx={{ display: 'flex', alignItems: 'center', height: 28 }}
        >
          <DockButton
            label={screen.cloud_enabled ? t('Disable cloud link') : t('Enable cloud link')}
            icon={screen.cloud_enabled ? CloudOutlined : CloudOffOutlined}
            color={screen.cloud_enabled ? 'info' : 'default'}
            loading={isSwitching}
            onClick={onSwitchCloud}
          />
          {isConfirming ? (
            <Button size="small" color="error" autoFocus onClick={unlessDoubleClick(onDelete)}>
              {t('Confirm')}
            </Button>
          ) : (
            <DockButton label={t('Delete')} icon={DeleteOutlined} onClick={() => setIsConfirming(true)} />
          )}
        </Box>
      </Box>
      <OptionChips labels={optionLabelsOf(screen, event, t)} />
      <DetailLine icon={LinkOutlined} text={links.lanText} href={links.lanUrl} />
      {links.cloudUrl && <DetailLine icon={CloudOutlined} text={links.cloudUrl} href={links.cloudUrl} />}
      {links.cloudUrl && screen.is_too_large_for_cloud && (
        <Typography variant="caption" color="error" role="alert">
          {t(
            'There are too many participants for the cloud. This screen works only on the network of this computer.',
          )}
        </Typography>
      )}
      <DetailLine icon={KeyOutlined} text={accessCodeLine(screen, t)} />
    </Box>
  );
}

const entryStyle = {
  display: 'grid',
  gap: 0.5,
  p: 1.25,
  pt: 0.75,
  borderRadius: 2,
  bgcolor: 'custom.menuBackground',
  cursor: 'copy',
  '&:hover': { bgcolor: 'custom.tabBackground' },
  '@media (hover: hover)': { '&:not(:hover, :focus-within) .actions': { opacity: 0 } },
};

function OptionChips({ labels }: { labels: string[] }) {
  const { t } = useTranslation();
  const others = labels.slice(MAX_CHIPS);
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 0.5, minWidth: 0, '&:empty': { display: 'none' } }}>
      {labels.slice(0, MAX_CHIPS).map((label, index) => (
        <Chip key={index} size="small" label={label} />
      ))}
      {others.length > 0 && (
        <Tooltip title={others.join(', ')}>
          <Chip size="small" variant="outlined" label={t('and {{count}} more', { count: others.length })} />
        </Tooltip>
      )}
    </Box>
  );
}

function DetailLine({ icon: Icon, text, href }: { icon: SvgIconComponent; text: string; href?: string }) {
  return (
    <Typography variant="caption" sx={{ display: 'flex', alignItems: 'center', gap: 0.75 }}>
      <Icon sx={{ fontSize: 16, color: 'text.secondary' }} />
      {href ? <ExternalLink href={href} /> : text}
    </Typography>
  );
}

export function ExternalLink({ href }: { href: string }) {
  return (
    <Link
      href={href}
      target="_blank"
      rel="noopener noreferrer"
      onClick={stopPropagation}
      sx={{ color: 'info.light', overflowWrap: 'anywhere' }}
    >
      {href}
    </Link>
  );
}
