type Translate = (key: string) => string;

const DISK_ERROR = /\b(eacces|eperm|enospc|erofs|eio|edquot)\b/;
const UNAUTHORIZED = /unauthori[sz]ed|\b(401|403)\b/;
const REJECTED = /\b(400|422)\b/;

const knownErrors: [RegExp, string][] = [
  [DISK_ERROR, 'Local storage needs attention. Keep TVK open and check available disk space and access.'],
  [/enotfound|getaddrinfo/, 'Cannot reach the sync server. Check your internet connection.'],
  [/econnrefused/, 'Sync server refused the connection. Please try again.'],
  [/etimedout|timeout/, 'Sync timed out. We will keep trying.'],
  [UNAUTHORIZED, 'Authentication failed. Please sign in again.'],
  [REJECTED, 'Cloud rejected the synchronization request. Check the diagnostic report.'],
  [
    /onsocketclose|socket closed|failwebsocketconnection|websocket|undici/,
    'Connection dropped. Reconnecting...',
  ],
  [/e11000|duplicate key/, 'Cloud upload is retrying an already-synced change.'],
  [/upload failed/, 'Upload failed. We will retry automatically.'],
];

const otherErrors = {
  upload: 'Upload failed. We will retry automatically.',
  download: 'Download interrupted. We will retry automatically.',
  sync: 'Sync error. We will keep trying.',
};

export type SyncDirection = keyof typeof otherErrors;

export function describeSyncError(
  error: unknown,
  t: Translate,
  direction: SyncDirection = 'sync',
): string | null {
  if (!error) return null;
  const text = String(error).toLowerCase();
  const known = knownErrors.find(([pattern]) => pattern.test(text));
  return t(known ? known[1] : otherErrors[direction]);
}

/** All other failures are retried automatically. */
export function syncErrorNeedsAttention(error: unknown): boolean {
  const text = String(error ?? '').toLowerCase();
  return [DISK_ERROR, UNAUTHORIZED, REJECTED, /authentication failed/].some((pattern) => pattern.test(text));
}

const SUPPORT_CODE = new RegExp(
  '^(?:Error: )?(STAGE_UPLOAD_FAILED|STAGE_CLIENT_AUTHORIZATION_REQUIRED)' +
    ' \\(phase=([a-z_]{1,32})' +
    '(?: status=([1-5]\\d\\d))?' +
    '(?: code=([A-Z][A-Z0-9_]{1,63}))?' +
    '(?: request_id=([0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}))?\\)$',
);

export function formatUploadSupportCode(error: unknown): string | null {
  const match = SUPPORT_CODE.exec(String(error ?? '').trim());
  if (!match) return null;
  const [, code, phase, status, detail, request] = match;
  return [code, phase, status && `HTTP ${status}`, detail, request && `request_id=${request}`]
    .filter(Boolean)
    .join(' · ');
}
