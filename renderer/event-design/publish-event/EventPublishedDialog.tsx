/*
 * Tells the operator that the event is published and shows its public link, with hints on what to
 * publish next. The parent controls the dialog only through `eventSlug`, while the dialog keeps
 * its own open flag. The operator can therefore close it although the parent still holds the slug.
 * A different slug opens it again, and null closes it.
 */
import CloudUploadOutlined from '@mui/icons-material/CloudUploadOutlined';
import Button from '@mui/material/Button';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import Link from '@mui/material/Link';
import Paper from '@mui/material/Paper';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { cloudAccountUrl, publicEventUrl } from '../../data/publication/publication';
import { settings } from '../../settings';
import { DraggableDialogPaper } from '../../ui/dialogs/DraggableDialogPaper';

interface EventPublishedDialogProps {
  /** The event's name in its public link. The dialog opens whenever this value changes. */
  eventSlug: string | null;
  /**
   * Used only for the link to the event in the Cloud account.
   */
  event_token: string;
}

/**
 * Shared by the paper, title, content and actions, so that they all have the same background.
 */
const surface = { bgcolor: 'custom.modalBackground' };

export function EventPublishedDialog({ eventSlug, event_token }: EventPublishedDialogProps) {
  const { t } = useTranslation();
  // Remembers the slug for which `open` was last decided.
  const [shown, setShown] = useState({ slug: eventSlug, open: Boolean(eventSlug) });
  // Setting state during rendering makes React render again at once, before the old state reaches
  // the screen. The condition is essential, since without it the component would render forever.
  // When the slug goes from null to "my-run", the dialog opens, and on the next pass the two
  // values match.
  if (shown.slug !== eventSlug) setShown({ slug: eventSlug, open: Boolean(eventSlug) });

  // Keeps the slug, so the comparison above still matches and the dialog stays closed.
  const close = () => setShown({ ...shown, open: false });
  // May be empty, in which case a message takes the place of the link.
  const link = publicEventUrl(eventSlug);
  // The id of the title has to equal `aria-labelledby`, because screen readers take the dialog's
  // name from there.
  return (
    <Dialog
      open={shown.open}
      onClose={close}
      PaperComponent={DraggableDialogPaper}
      aria-labelledby="draggable-dialog-title"
      slotProps={{ paper: { sx: { width: 550, ...surface } } }}
    >
      <DialogTitle id="draggable-dialog-title" sx={{ ...surface, cursor: 'move' }}>
        {t('Your event is now published 🎉 🥳')}
      </DialogTitle>
      <DialogContent sx={surface}>
        <Typography>
          {t('Your event is now available for all audiences in the TAVIK Omnivo in the following link:')}
        </Typography>
        <Paper elevation={4} sx={{ my: 2, p: 2, bgcolor: 'custom.containerBackground', textAlign: 'center' }}>
          {link ? (
            <OutsideLink href={link}>{link}</OutsideLink>
          ) : (
            t('Public event site is unavailable in this environment')
          )}
          {link && settings.usesStandIn && (
            <Typography variant="body2" sx={{ color: 'warning.light' }}>
              {t('Available on this computer only')}
            </Typography>
          )}
        </Paper>
        <PublicationHint
          start="To publish participants list go to the"
          place="All Participants"
          end="tab and press the"
        />
        <PublicationHint
          start="To publish leaderboard results go to the "
          place="Results or Team Cups menu"
          end="and press the"
        />
        <Typography variant="body2">
          {t(
            "To manage your event's publication styles and visibility within the TAVIK Omnivo, go to your Cloud account",
          )}{' '}
          <OutsideLink href={cloudAccountUrl(`/event/${event_token}`)}>{t('here')}</OutsideLink>.
        </Typography>
      </DialogContent>
      <DialogActions sx={{ ...surface, px: 3, pb: 2 }}>
        <Button variant="contained" onClick={close}>
          {t('Close')}
        </Button>
      </DialogActions>
    </Dialog>
  );
}

/**
 * The sentence is split into three translation keys so that the place can be bold. The props are
 * the keys themselves, so any change to the text, even to a space, also needs a change in the
 * translations.
 */
function PublicationHint({ start, place, end }: { start: string; place: string; end: string }) {
  const { t } = useTranslation();
  return (
    <Typography variant="body2" sx={{ mb: 1.5 }}>
      {t(start)} <strong>{t(place)}</strong> {t(end)}{' '}
      <CloudUploadOutlined fontSize="small" sx={{ verticalAlign: 'text-bottom' }} /> {t('icon')}
    </Typography>
  );
}

function OutsideLink({ href, children }: { href: string; children: string }) {
  // `noopener` gives the opened page no access to this window, and `noreferrer` sends it no
  // referrer. A long address may break at any character so that it fits the dialog.
  return (
    <Link
      href={href}
      target="_blank"
      rel="noopener noreferrer"
      sx={{ color: 'info.light', overflowWrap: 'anywhere' }}
    >
      {children}
    </Link>
  );
}
