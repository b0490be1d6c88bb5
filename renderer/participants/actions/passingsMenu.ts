import type { TFunction } from 'i18next';
import type { Passing } from '../../domain/generated/records';
import { PASSING_STATUS } from '../../domain/rules/domainConstants';
import { normalizeEnumToken } from '../../domain/rules/recordValues';
import { isValidPassingStatus } from '../../domain/rules/statuses';
import type { ContextMenuOption } from '../../grids/panels/contextMenuOptions';

export type ManualPassingStatus = 'VALIDATED_BY_USER' | 'INVALIDATED_BY_USER';

export function passingsWithTokens(passings: readonly Passing[], tokens: readonly string[]): Passing[] {
  return passings.filter(({ passing_token }) => passing_token != null && tokens.includes(passing_token));
}

/** If only some of the selected passings are valid, the menu offers both actions. */
function statusesToOffer(passings: readonly Passing[]): ManualPassingStatus[] {
  const counting = passings.filter(({ status }) => isValidPassingStatus(normalizeEnumToken(status)));
  return [
    ...(counting.length > 0 ? [PASSING_STATUS.INVALIDATED_BY_USER] : []),
    ...(counting.length === 0 || counting.length < passings.length ? [PASSING_STATUS.VALIDATED_BY_USER] : []),
  ];
}

const STATUS_TEXTS: Record<ManualPassingStatus, string> = {
  VALIDATED_BY_USER: 'contextMenu.status.validatedByUser',
  INVALIDATED_BY_USER: 'contextMenu.status.invalidatedByUser',
};

interface PassingsMenuInput {
  t: TFunction;
  selection: readonly string[];
  rows: readonly Passing[];
  isDeleting: boolean;
  isReprocessing: boolean;
  isChangingStatus: boolean;
  onDelete: () => void;
  onReprocess: () => void;
  onSetStatus: (status: ManualPassingStatus) => void;
}

export function buildPassingContextMenuOptions(input: PassingsMenuInput): ContextMenuOption[] {
  const { t, selection, rows } = input;
  const count = selection.length;
  const isBulk = count > 1;
  return [
    {
      key: 'delete-passings',
      label: isBulk ? t('contextMenu.deletePassings', { count }) : t('contextMenu.deletePassing'),
      disabled: count === 0 || input.isDeleting,
      onClick: input.onDelete,
    },
    {
      key: 'reprocess-passings',
      label: isBulk ? t('contextMenu.reprocessPassings', { count }) : t('contextMenu.reprocessPassing'),
      disabled: count === 0 || input.isReprocessing,
      onClick: input.onReprocess,
    },
    { type: 'divider', key: 'status-divider' },
    ...statusesToOffer(passingsWithTokens(rows, selection)).map((status) => {
      const values = { count, status: t(STATUS_TEXTS[status]) };
      return {
        key: `set-status-${status.toLowerCase()}`,
        label: isBulk
          ? t('contextMenu.setPassingsStatusBulk', values)
          : t('contextMenu.setPassingStatusSingle', values),
        disabled: count === 0 || input.isChangingStatus,
        onClick: () => input.onSetStatus(status),
      };
    }),
  ];
}
