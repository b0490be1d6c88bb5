/*
 * Shows the confirmation before publishing and the dialog with the public link after it, both
 * driven by the same `publishing` object.
 */
import { useTranslation } from 'react-i18next';
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog';
import { EventPublishedDialog } from './EventPublishedDialog';
import type { EventPublishing } from './usePublishEvent';

export function PublishEventDialogs({
  publishing,
  event_token,
}: {
  /**
   * Has to come from the same `usePublishEvent` call as the publish button. Each call has its own
   * state, so a second one would not open these dialogs.
   */
  publishing: EventPublishing;
  event_token: string;
}) {
  const { t } = useTranslation();
  // The slug is set before the new status is saved, so both dialogs can be open until that save
  // ends.
  return (
    <>
      <ConfirmationDialog
        open={publishing.confirming}
        isLoading={publishing.publishing}
        title={t('Take the event out fo Draft?')}
        description={t(
          "Once an event is published, it cannot be reverted to 'Draft,' and the name, edition, and start date become locked. Visibility and settings can be managed in your TAVIK Cloud account.",
        )}
        handleClose={publishing.cancel}
        handleAccept={() => void publishing.publish()}
      />
      <EventPublishedDialog eventSlug={publishing.slug} event_token={event_token} />
    </>
  );
}
