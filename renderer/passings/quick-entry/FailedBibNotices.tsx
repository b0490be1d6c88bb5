import { LastingNotices } from '../../ui/LastingNotices';
import { failedBibs } from './failedBibs';

export const FailedBibNotices = ({ event_token }: { event_token: string }) => (
  <LastingNotices store={failedBibs} event_token={event_token} severity="error" textOf={({ text }) => text} />
);
