import type { AlertColor } from '@mui/material/Alert';
import Box from '@mui/material/Box';
import { useSyncExternalStore } from 'react';
import type { ValueStore } from '../domain/stores/storeProtocol';
import { NoticeBar } from './NoticeBar';

interface LastingNoticesProps<Notice> {
  store: ValueStore<readonly Notice[]>;
  /** Notices that belong to other events are hidden. */
  event_token: string;
  severity: AlertColor;
  textOf: (notice: Notice) => string;
}

export function LastingNotices<Notice extends { event_token?: string }>({
  store,
  event_token,
  severity,
  textOf,
}: LastingNoticesProps<Notice>) {
  // Must be current even during a drag. Closing a notice in an outdated list would delete newer notices.
  const all = useSyncExternalStore(store.subscribe, store.getSnapshot);
  const notices = all.filter((notice) => (notice.event_token ?? event_token) === event_token);
  if (notices.length === 0) return null;
  return (
    <Box sx={{ flexShrink: 0, maxHeight: '25vh', overflowY: 'auto' }}>
      {notices.map((notice, index) => (
        <NoticeBar
          key={index}
          severity={severity}
          onClose={() => store.setSnapshot(all.filter((other) => other !== notice))}
        >
          {textOf(notice)}
        </NoticeBar>
      ))}
    </Box>
  );
}
