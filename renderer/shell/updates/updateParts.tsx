/*
 * Provides the shared parts of the update dialogs: a frame with the title and the button row, and
 * a block that shows a version with its release notes. The block tries its sources in a fixed
 * order: published notes for exactly this version, then a loading text, then the notes built into
 * the app. The rules for matching versions come from the updates model, so these parts only choose
 * and display.
 */
import SystemUpdateAlt from '@mui/icons-material/SystemUpdateAlt';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { InstalledReleaseInfo } from '../../domain/contracts/releases';
import { ClosableDialog, DialogBox } from '../../ui/dialogs/ClosableDialog';
import { builtInNoteKeys, publishedNotes } from './updatesModel';

interface FrameProps {
  onClose: () => void;
  /** A button to the left of "Close". The `download` button is to the right. */
  check?: ReactNode;
  download?: ReactNode;
  children: ReactNode;
}

export function AppUpdatesDialogFrame({ onClose, check, download, children }: FrameProps) {
  const { t } = useTranslation();
  // The empty box takes up the free width, so "Close" and the download button stay on the right
  // even if `check` is absent.
  const actions = (
    <>
      {check}
      <Box sx={{ flex: 1 }} />
      <Button onClick={onClose}>{t('Close')}</Button>
      {download}
    </>
  );
  return (
    <ClosableDialog
      icon={SystemUpdateAlt}
      title={t('App updates')}
      closeLabel={t('APP_UPDATES_CLOSE')}
      onClose={onClose}
      actions={actions}
    >
      {children}
    </ClosableDialog>
  );
}

/** Plain text, never HTML. */
export function ReleaseNotes({ children }: { children: ReactNode }) {
  const { t } = useTranslation();
  // `pre-wrap` keeps the line breaks of plain-text notes. Notes taller than 240 pixels scroll
  // inside the block instead of stretching the dialog.
  return (
    <div>
      <Typography variant="caption" sx={{ color: 'text.secondary' }}>
        {t('Release notes')}
      </Typography>
      <Typography
        variant="body2"
        component="div"
        sx={{ maxHeight: 240, overflowY: 'auto', whiteSpace: 'pre-wrap' }}
      >
        {children}
      </Typography>
    </div>
  );
}

interface ReleaseNotesBlockProps {
  version: string;
  /**
   * Null and undefined both mean that there are no published notes to show.
   */
  release: InstalledReleaseInfo | null | undefined;
  loading: boolean;
  web?: boolean;
}

export function ReleaseNotesBlock({ version, release, loading, web }: ReleaseNotesBlockProps) {
  const { t } = useTranslation();
  // `||` is needed here, since `publishedNotes` returns "" and not null when it has nothing to
  // show. Published notes are tried before `loading` is read, so they stay visible during a
  // request.
  return (
    <DialogBox>
      <Box sx={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between' }}>
        <Typography variant="subtitle2">
          {web ? t('APP_UPDATES_WEB_VERSION') : t('APP_UPDATES_CURRENT_VERSION')}
        </Typography>
        <Chip size="small" variant="outlined" label={`v${version}`} />
      </Box>
      <ReleaseNotes>
        {publishedNotes(version, release) ||
          (loading ? (
            <span role="status">{t('APP_UPDATES_LOADING_NOTES')}</span>
          ) : (
            <BuiltInNotes version={version} />
          ))}
      </ReleaseNotes>
    </DialogBox>
  );
}

function BuiltInNotes({ version }: { version: string }) {
  const { t } = useTranslation();
  // No keys means that this version has no built-in notes. The block then says so and leaves out
  // the list instead of rendering an empty one.
  const keys = builtInNoteKeys(version);
  return (
    <>
      <Box sx={{ color: 'text.secondary' }}>
        {keys.length > 0 ? t('APP_UPDATES_BUILT_IN_SUMMARY') : t('APP_UPDATES_NOTES_UNAVAILABLE')}
      </Box>
      {keys.length > 0 && (
        <ul>
          {keys.map((key) => (
            <li key={key}>{t(key)}</li>
          ))}
        </ul>
      )}
    </>
  );
}
