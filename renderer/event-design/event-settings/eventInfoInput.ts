/*
 * Turns the flat settings form into the nested input for saving an event. Plain values are copied
 * into groups such as gender mapping, notices and automatic publication, dates are converted to
 * ISO form, and the five style choices pass through a normalizer. The functions do not validate or
 * change the form, so errors have to be dealt with before they are called.
 */
import type { FormInput } from '../../domain/contracts/formInput';
import { ddmmyyyyToIsoDate } from '../../domain/formats/dates';
import type { SaveEventInfoInput } from '../../domain/generated/records';
import { normalizeParticipantDataStyle, type CasingRule } from '../../domain/rules/participantDataStyle';

/** Dates have the form DD.MM.YYYY. */
export interface EventSettingsForm {
  name: string;
  edition: string;
  location: string;
  start_date: string;
  season_date: string;
  status: 'DRAFT' | 'PUBLISHED';
  value_for_male: string;
  value_for_female: string;
  /** If null, the stored value is kept. */
  timekeeping: string | null;
  default_bounce_time: number;
  /** These four settings turn notices on and off. Undefined until the operator changes them for the first time. */
  valid_passings?: boolean;
  eotr_passings?: boolean;
  orphan_passings?: boolean;
  bounced_passings?: boolean;
  data_style_name?: CasingRule;
  data_style_lastname?: CasingRule;
  data_style_city?: CasingRule;
  data_style_team?: CasingRule;
  data_style_club?: CasingRule;
  auto_update_enabled: boolean;
  auto_update_participants: boolean;
  auto_update_results: boolean;
  auto_update_progress: boolean;
}

/**
 * Null and undefined mean different things in the result: null is kept when the object becomes
 * JSON, whereas an undefined key is dropped. A blank location therefore gives null, and a null
 * timekeeping or a notice that was never set gives undefined.
 */
export function buildEventInfoInput(
  form: EventSettingsForm,
): FormInput<SaveEventInfoInput, 'hide_chip_column' | 'welcome_guide'> {
  return {
    name: form.name.trim(),
    edition: form.edition,
    location: form.location.trim() || null,
    gender_mapping: { value_for_male: form.value_for_male, value_for_female: form.value_for_female },
    participant_data_style: buildParticipantDataStyle(form),
    timekeeping: form.timekeeping ?? undefined,
    default_bounce_time: form.default_bounce_time,
    start_date: ddmmyyyyToIsoDate(form.start_date),
    season_date: ddmmyyyyToIsoDate(form.season_date),
    notifications: {
      valid_passings: form.valid_passings,
      eotr_passings: form.eotr_passings,
      orphan_passings: form.orphan_passings,
      bounced_passings: form.bounced_passings,
    },
    publication_auto_update: {
      enabled: form.auto_update_enabled,
      participants: form.auto_update_participants,
      results: form.auto_update_results,
      progress: form.auto_update_progress,
    },
    status: form.status,
  };
}

/**
 * Choices that are undefined are filled in by the normalizer: with just the club set to NONE, the
 * other four come out as CAPITALIZE.
 */
export function buildParticipantDataStyle(form: EventSettingsForm) {
  return normalizeParticipantDataStyle({
    name: form.data_style_name,
    lastname: form.data_style_lastname,
    city: form.data_style_city,
    team: form.data_style_team,
    club: form.data_style_club,
  });
}
