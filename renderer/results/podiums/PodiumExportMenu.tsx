import { useTranslation } from 'react-i18next';
import { SCOPE_TO_LABEL } from '../../domain/results/rankingScopes';
import { ExportButton } from '../../grids/export/ExportButton';
import type { PodiumExportAction } from './podiumReport';
import type { Podiums } from './usePodiums';

export function PodiumExportMenu({ podiums }: { podiums: Podiums }) {
  const { t } = useTranslation();
  const { groups, groupKey: group, rows } = podiums;
  const isOverall = podiums.scope === 'OVERALL';
  const scope = t(SCOPE_TO_LABEL[podiums.scope]);
  const current = group
    ? t('{{scope}} {{group}} podium only', { scope, group })
    : t('Current {{scope}} podium only', { scope: scope.toLowerCase() });
  const entries: [PodiumExportAction, label: string, isOffered: boolean][] = [
    ['current-podium', isOverall ? t('Overall podium only') : current, rows.length > 0],
    [
      'current-scope-all',
      isOverall ? t('All podiums') : t('All {{scope}} podiums', { scope }),
      groups.length > 0,
    ],
    [
      'current-scope-completed',
      isOverall ? t('Only filled podium') : t('Only filled {{scope}} podiums', { scope }),
      groups.some(podiums.isFilled),
    ],
  ];

  return (
    <ExportButton
      entries={entries.map(([action, label, isOffered]) => ({
        label,
        disabled: !isOffered,
        run: () => podiums.exportPodiumPdf(action),
      }))}
    />
  );
}
