/*
 * Maps each publication tone to a theme palette path for styling.
 */
import type { PublicationTone } from './autoPublication';

export const publicationToneColor: Record<PublicationTone, string> = {
  success: 'success.main',
  warning: 'warning.main',
  error: 'error.main',
  default: 'text.secondary',
};
