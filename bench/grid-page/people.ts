/**
 * Generates participants whose values depend on nothing but their index, so that repeated runs
 * work on equal data. `people` calls `person` for each index, which scatters the index with a
 * multiplication and picks from the lists below by dividing the result by different steps. The
 * `Person` type is derived from the returned object, so a new field there reaches the grids
 * without a second declaration.
 */
const firstNames =
  'Łukasz María Ana Jean-Pierre Søren Zoë Iñaki Chloé Müge Björn Tomás Inês Aoife Kenji Nadia Oliver'.split(
    ' ',
  );
const lastNames =
  'Wójcik García Fernández Dupont Kjærgaard Vandenberg Etxeberria Moreau Yılmaz Lindqvist Silva Haddad Smith'.split(
    ' ',
  );
/**
 * The empty entry stands for participants without a club. The grouping step of the library alone
 * waits for such a row on top.
 */
const clubs = ['Club Atletismo Sierra Norte', 'Kraków Athletic', 'Porto Runners', 'Viking Løbeklub', ''];
const cities = ['Madrid', 'Kraków', 'Porto', 'Lyon', 'Aarhus', 'Bilbao', 'Dublin', 'İzmir'];
const statuses = ['NOT_STARTED', 'IN_RACE', 'FINISH', 'DNF', 'FINISH', 'DNS', 'DSQ'];

export const races = [
  { race_token: 'marathon', name: 'Maratón', timing_format: 'CLASSICAL' },
  { race_token: '10k', name: '10K', timing_format: 'CLASSICAL' },
  { race_token: 'hours', name: '6 Horas', timing_format: 'TIME_TRIAL' },
];

/** Like the participants of a large city race, and the same on every call. */
export function people(count: number) {
  return Array.from({ length: count }, (_, index) => person(index));
}

export type Person = ReturnType<typeof person>;

function person(index: number) {
  // A fixed shuffle, so that sorting has work to do.
  const shuffled = (index * 7919) % 20_011;
  const from = <Item>(list: readonly Item[], step: number) =>
    list[Math.floor(shuffled / step) % list.length]!;
  const isWoman = index % 3 === 0;
  const yob = 1950 + (shuffled % 58);
  const shirt = from(['S', 'M', 'L', 'XL'], 3);
  const name = from(firstNames, 1);
  // The steps are 16 first names and 16 * 13 last names, so each part advances when the one before
  // has gone round. 3746 gives Ana (3746 % 16 = 2), Wójcik (234 % 13 = 0) and Vandenberg (18 % 13
  // = 5).
  const lastname = `${from(lastNames, 16)} ${from(lastNames, 208)}`;
  return {
    participant_token: `p${index}`,
    race_token: from(races, 2).race_token,
    bib: String(shuffled + 1),
    chip: `C${(shuffled + 100_000).toString(36).toUpperCase()}`,
    name,
    lastname,
    full_name: `${name} ${lastname}`,
    gender: isWoman ? 'F' : 'M',
    age_group: `${isWoman ? 'F' : 'M'}${Math.floor((2025 - yob) / 5) * 5}`,
    dob: `${yob}-0${1 + (index % 9)}-1${index % 10}`,
    yob,
    group_id: from(['ELITE', 'POP', 'CORP'], 5),
    country: from(['es', 'PL', 'pt', 'fr', 'dk', 'ie', 'tr', 'Spain'], 7),
    city: from(cities, 11),
    club: from(clubs, 13),
    team: `Team ${shuffled % 211}`,
    email: `runner${index}@example.org`,
    telephone: `+34600${String(index).padStart(6, '0')}`,
    participant_status: from(statuses, 3),
    status_reason: index % 50 === 3 ? 'Injured at km 12' : null,
    individual_start_time: index % 40 === 5 ? '09:30:00' : null,
    penalty_or_reward_time_seconds: index % 45 === 7 ? 30 : null,
    shirt,
    nickname: `Nick ${index}`,
    custom_fields: [
      { field_name: 'shirt_size', value: shirt },
      { field_name: 'nickname', value: `Nick ${index}` },
      { field_name: 'bus', value: index % 2 === 0 },
      { field_name: 'meal', value: 'Pasta' },
    ],
  };
}
