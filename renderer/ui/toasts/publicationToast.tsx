import i18next from 'i18next';
import { settings } from '../../settings';
import { showMessage } from './messageQueue';
import { ToastWithLink } from './toasts';

/** Reports a publication, and that the public pages will show it a little later. */
export function showPublicationSuccessToast(
  key: string,
  secondaryKey = 'toast.publicationDelayDefault',
): void {
  const body = (
    <ToastWithLink
      primary={i18next.t(key)}
      secondary={i18next.t(secondaryKey)}
      linkLabel={i18next.t('toast.publicationLearnMore')}
      linkHref={`${settings.helpUrl}/publication-updates`}
    />
  );
  showMessage(body, 'success', `publication-success:${key}`);
}
