/**
 * Defines frozen action names for participants and devices; `as const` keeps the values as literal
 * types that code can compare exhaustively.
 */
export const ParticipantBulkAction = Object.freeze({
  changeStatus: 'change-status',
  changeRace: 'change-race',
  resetStatus: 'reset-status',
  restoreStatus: 'restore-status',
  purgePassings: 'purge-passings',
  toggleMark: 'toggle-mark',
  delete: 'delete',
} as const);

export const DeviceBulkAction = Object.freeze({
  remove: 'remove',
  purgePassings: 'purge-passings',
} as const);
