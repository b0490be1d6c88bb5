import { expect, it, vi } from 'vitest';
import { renderHookInPage } from '../../testing/renderInPage';
import { usePassingsColumns } from './usePassingsColumns';

const eventConfig = vi.hoisted(() => ({ hide_chip_column: false, chip_bib_reference_loaded: true }));
vi.mock('../../data/AppConfigurationProvider', () => ({ useAppConfiguration: () => ({ eventConfig }) }));

it.each([
  [false, [], true],
  [true, [], false],
  [true, ['chip'], true],
])(
  'decides whether the grid has a chip column (event hides chips: %s, hidden by default: %j)',
  (hidesChips, hiddenByDefault, hasChips) => {
    eventConfig.hide_chip_column = hidesChips;
    const { result } = renderHookInPage(() =>
      usePassingsColumns({
        placeFields: ['lap_id'],
        hiddenByDefault,
        pageSizes: [],
        fileName: '',
        reportTitle: '',
      }),
    );
    expect(result.current.some(({ field }) => field === 'chip')).toBe(hasChips);
  },
);
