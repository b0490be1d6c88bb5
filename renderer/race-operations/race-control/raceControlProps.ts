import type { GenderMapping, Race } from '../../domain/generated/records';
import type { GridFilterModel, GridPaginationModel } from '../../grids/state/gridHandle';

/** One page of a race's progress. The backend sorts, pages and searches it. */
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

/** The props of the control grids for both race formats. */
export interface RaceControlProps<Result> {
  event_token: string;
  raceToken: string;
  /** The grid's layout and selection are stored with this tab. */
  tabId: string;
  race: Race;
  page: ControlPage<Result>;
  timekeeping?: string | null;
  genderMapping?: GenderMapping | null;
  /** Called after an action on the race or its participants. */
  refetchRaceResults: () => unknown;
}
