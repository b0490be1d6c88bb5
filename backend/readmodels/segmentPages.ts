import { formatRaceTime } from '../../renderer/domain/formats/formatRaceTime';
import type { ClassicalResultRow } from '../../renderer/domain/results/classicalResults';
import type { ColumnFilterInput } from '../../renderer/domain/generated/records';
import { overlayParticipantStatusFields } from '../../renderer/domain/results/resultRows';
import { demographicsFilter, type DemographicsOptions } from './demographics';
import type { EventModel } from './eventModel';
import { rowFilter, pageOf, type PageWindow } from './lists';
import type { RaceModel } from './raceModel';
import { searchRows } from './search';

interface SearchOptions extends PageWindow {
  search?: string | null;
  column_filter?: ColumnFilterInput | null;
}

export function timeVisualizationPage(
  { data }: EventModel,
  race: RaceModel,
  options: SearchOptions & DemographicsOptions,
) {
  const results = race.isTimeTrial ? [] : (race.results as readonly ClassicalResultRow[]);
  const rows = results
    .filter(demographicsFilter(options, data.event))
    .filter(rowFilter(options.column_filter, data.participants));
  const { items, ...page } = pageOf(searchRows(rows, options.search), options);
  const { timekeeping } = data.event;
  const times = items.map((row) => ({
    participant_token: row.participant_token,
    bib: row.bib,
    chip: row.chip,
    name: row.name,
    lastname: row.lastname,
    gender: row.gender,
    age_group: row.age_group,
    group_id: row.group_id,
    group_ids: row.group_ids,
    custom_fields: row.custom_fields,
    participant_status: row.participant_status,
    segments: race.segmentsOf(row.participant_token).map(({ name, segment_time_millis }) => ({
      name,
      segment_time_millis,
      display_time: segment_time_millis === null ? null : formatRaceTime(timekeeping, segment_time_millis),
    })),
  }));
  return {
    items: overlayParticipantStatusFields(times, data.participants as Map<string, object>),
    ...page,
    read_model_version: race.version,
    demographics: race.demographics,
  };
}

export function segmentPage(
  event: EventModel,
  { segment_token, search, column_filter, ...window }: SearchOptions & { segment_token: string },
) {
  const race = event.race(event.data.segments.get(segment_token)?.race_token ?? '');
  const rows = race?.segmentResults(segment_token) ?? [];
  const { participants } = event.data;
  const matching = rows.filter(rowFilter(column_filter, participants));
  const { items, ...page } = pageOf(searchRows(matching, search), window);
  return {
    items: overlayParticipantStatusFields(items, participants as Map<string, object>),
    ...page,
    read_model_version: race?.version,
  };
}
