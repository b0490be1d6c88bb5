import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { settings } from '../../settings';

const INSTALLERS = [
  ['win', 'Windows'],
  ['mac-x64', 'Mac (x64)'],
  ['mac-arm64', 'Mac (ARM64)'],
] as const;

const cover = {
  position: 'absolute',
  inset: 0,
  zIndex: 2,
  p: 2,
  alignItems: 'center',
  justifyContent: 'center',
  textAlign: 'center',
  backdropFilter: 'blur(6px) brightness(60%)',
};

export function DesktopOnlyNotice({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation();
  return (
    <Stack spacing={1.5} sx={cover}>
      <Typography sx={{ fontWeight: 700 }}>
        {t('Race simulation feature is available for Windows and Mac apps.')}
      </Typography>
      <Typography variant="body2">{t('Download now and start simulating your races!')}</Typography>
      <Stack direction="row" spacing={1}>
        {INSTALLERS.map(([platform, label]) => (
          <Button
            key={platform}
            size="small"
            variant="contained"
            href={settings.installerUrls[platform]}
            disabled={settings.installerUrls[platform] === ''}
            target="_blank"
            rel="noopener noreferrer"
          >
            {label}
          </Button>
        ))}
      </Stack>
      <Button onClick={onClose}>{t('Close')}</Button>
    </Stack>
  );
}
