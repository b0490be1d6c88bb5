import { LastingNotices } from '../../ui/LastingNotices';
import { failedBibs } from './failedBibs';

export const FailedBibNotices = () => (
  <LastingNotices store={failedBibs} severity="error" textOf={(notice) => notice} />
);
