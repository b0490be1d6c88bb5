/*
 * Renders the grid library without the application's own grid code, as the baseline of the
 * comparison. The library's API goes out through `onApi` once the grid is ready.
 */
import { AllCommunityModule, type ColDef, type GridApi } from 'ag-grid-community';
import { AgGridReact } from 'ag-grid-react';
import { useState } from 'react';
import type { Person } from './people';

const fields: (keyof Person)[] = [
  'bib',
  'chip',
  'full_name',
  'lastname',
  'gender',
  'age_group',
  'group_id',
  'race_token',
  'participant_status',
  'dob',
  'yob',
  'country',
  'city',
  'club',
  'team',
  'email',
  'telephone',
  'participant_token',
  'shirt',
  'nickname',
];

interface BareGridProps {
  rows: Person[];
  onApi: (api: GridApi) => void;
}

/** The grid library alone, with plain text columns. */
export function BareGrid({ rows, onApi }: BareGridProps) {
  // The initializer runs once, so later renders pass the same column array. `colId` repeats the
  // field name because the page finds its cells by column id.
  const [columns] = useState<ColDef[]>(() => fields.map((field) => ({ field, colId: field, width: 100 })));
  return (
    <AgGridReact
      modules={[AllCommunityModule]}
      rowData={rows}
      columnDefs={columns}
      getRowId={({ data }: { data: { participant_token: string } }) => data.participant_token}
      rowHeight={34}
      animateRows={false}
      onGridReady={({ api }) => onApi(api)}
    />
  );
}
