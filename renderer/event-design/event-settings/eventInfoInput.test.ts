/*
 * Checks with a single filled-in form how the input for saving is built.
 */
import { expect, it } from 'vitest';
import { buildEventInfoInput, type EventSettingsForm } from './eventInfoInput';

/**
 * The values cover edge cases: a leading space in the name, a location made of blanks, a leap day
 * in 2028, and style and notice settings that are mostly left out.
 */
const form: EventSettingsForm = {
  name: ' City Run',
  edition: '',
  location: '  ',
  start_date: '29.02.2028',
  season_date: '',
  status: 'PUBLISHED',
  value_for_male: 'M, H',
  value_for_female: 'F',
  timekeeping: 'SECONDS',
  default_bounce_time: 60,
  valid_passings: false,
  data_style_club: 'NONE',
  auto_update_enabled: true,
  auto_update_participants: true,
  auto_update_results: false,
  auto_update_progress: false,
};

it('sends null for an empty location or reference date', () => {
  const input = buildEventInfoInput(form);
  // The trip through JSON removes undefined keys, so the three notices missing from the form must
  // be absent here, while the nulls of location and season_date survive.
  expect(JSON.parse(JSON.stringify(input))).toEqual({
    name: 'City Run',
    edition: '',
    location: null,
    start_date: '2028-02-29',
    season_date: null,
    status: 'PUBLISHED',
    gender_mapping: { value_for_male: 'M, H', value_for_female: 'F' },
    participant_data_style: {
      name: 'CAPITALIZE',
      lastname: 'CAPITALIZE',
      city: 'CAPITALIZE',
      team: 'CAPITALIZE',
      club: 'NONE',
    },
    timekeeping: 'SECONDS',
    default_bounce_time: 60,
    notifications: { valid_passings: false },
    publication_auto_update: { enabled: true, participants: true, results: false, progress: false },
  });
});
