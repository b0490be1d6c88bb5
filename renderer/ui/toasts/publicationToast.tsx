import i18next from 'i18next';
import { enqueueSnackbar } from 'notistack';
import { settings } from '../../settings';
import { ToastWithLink } from './toasts';

/** Tells that something was published, and that the public pages follow a little later. */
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
  enqueueSnackbar(body, {
    key: `publication-success:${key}`,
    variant: 'success',
    preventDuplicate: true,
  });
}
