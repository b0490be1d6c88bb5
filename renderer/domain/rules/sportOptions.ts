/**
 * Turns two fixed tables of sport codes into label and value pairs. Each English label in the
 * tables is also the key passed to `translate`, while the code itself stays untranslated as the
 * value. The options keep the order of the table entries, so moving an entry moves its option.
 */
type Translate = (key: string) => string;
type Option = { label: string; value: string };

const RACE_TYPES = {
  RUN: 'Run',
  BIKE: 'Bike',
  OPEN_WATERS: 'Open waters',
  TRIATHLON: 'Triathlon',
  DUATHLON: 'Duathlon',
  SWIM_RUN: 'Swim run',
  SWIM_BIKE: 'Swim bike',
  MOUNTAIN_BIKE: 'Mountain bike',
  TRAIL_RUN: 'Trial run',
  ULTRA_RUN: 'Ultra run',
  MOTOR_SPORT: 'Motor sport',
  BIKE_RIDE: 'Bike ride',
  WALK_ONLY: 'Walk only',
  WHEELCHAIR_RACE: 'Wheelchair race',
  OBSTACLE_COURSE: 'Obstacle course',
  ADVENTURE_RACE: 'Adventure race',
  MUD_RACE: 'Mud race',
  VIRTUAL_RACE: 'Virtual race',
};

const SEGMENT_DISCIPLINES = {
  RUNNING: 'Running',
  CYCLING: 'Cycling',
  SWIMMING: 'Swimming',
  WALKING: 'Walking',
  WHEELCHAIR: 'Wheelchair',
  MOTOR_SPORT: 'Moto Sport',
  NONE: 'Transition / None',
};

export function getRaceTypeOptions(translate: Translate): Option[] {
  return translatedOptions(RACE_TYPES, translate);
}

export function getSegmentDisciplineOptions(translate: Translate): Option[] {
  return translatedOptions(SEGMENT_DISCIPLINES, translate);
}

/**
 * For example, the entry `RUN: 'Run'` becomes `{ label: translate('Run'), value: 'RUN' }`.
 */
function translatedOptions(labels: Record<string, string>, translate: Translate): Option[] {
  return Object.entries(labels).map(([value, label]) => ({ label: translate(label), value }));
}
