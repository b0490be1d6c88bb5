import type { GenderMapping, Race } from '../../domain/generated/records';
import type { GridFilterModel, GridPaginationModel } from '../../grids/state/gridHandle';

/** The backend sorts, pages and searches the results. */
export interface ControlPage<Result> {
  results: readonly Result[];
  rowCount: number;
  loading: boolean;
  /** True while newer rows are loading and the current rows are still shown. */
  backgroundRefreshActive: boolean;
  paging: GridPaginationModel;
  search: string;
  onPagingChange: (paging: GridPaginationModel) => void;
  onFilterChange: (filter: GridFilterModel) => void;
}

export interface RaceControlProps<Result> {
  event_token: string;
  raceToken: string;
  /** The grid's layout and selection are stored with this tab. */
  tabId: string;
  race: Race;
  page: ControlPage<Result>;
  timekeeping?: string | null;
  genderMapping?: GenderMapping | null;
  refetchRaceResults: () => unknown;
}
