import Box from '@mui/material/Box';
import { useSyncExternalStore } from 'react';
import { NoticeBar } from '../../ui/NoticeBar';
import { failedBibs } from './failedBibs';

/** Shows every failed bib until the operator closes it. Toasts fade and push each other out; these must not. */
export function FailedBibNotices() {
  const notices = useSyncExternalStore(failedBibs.subscribe, failedBibs.getSnapshot);
  if (notices.length === 0) return null;
  return (
    <Box sx={{ flexShrink: 0, maxHeight: '25vh', overflowY: 'auto' }}>
      {notices.map((notice, index) => (
        <NoticeBar
          key={index}
          severity="error"
          onClose={() => failedBibs.setSnapshot(notices.toSpliced(index, 1))}
        >
          {notice}
        </NoticeBar>
      ))}
    </Box>
  );
}
