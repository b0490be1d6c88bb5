import type { ParticipantStatus, PassingStatus } from '../../domain/rules/statuses';

type ColorTable<Status extends string> = Record<Status | 'default', string> & Record<string, string>;

const red = '#f44336';
const yellow = '#fdd835';
const grey = '#A2A5A7';
const green = '#00c853';
const white = '#ffffff';

const participantStatusColors: ColorTable<ParticipantStatus> = {
  NOT_STARTED: '#9e9e9e',
  IN_RACE: '#2196f3',
  FINISH: green,
  DNS: '#ffc107',
  DNF: red,
  DSQ: '#d50000',
  DNQ: '#ff5722',
  default: white,
};

const passingStatusColors: ColorTable<PassingStatus> = {
  ORPHAN: red,
  INVALIDATED_BY_USER: red,
  INVALIDATED_BY_POLICY: red,
  DEVICE_CLOSED: red,
  RACE_CLOSED: red,
  CHECKPOINT_CLOSED: red,
  NO_RACE: yellow,
  WRONG_RACE: yellow,
  TIME_INVALID: yellow,
  BLOCKED_MISSING_START: yellow,
  AFTER_CUTOFF: yellow,
  BOUNCED_BY_CHECKPOINT: grey,
  BOUNCED_BY_DEVICE: grey,
  EOTR: grey,
  RE_PROCESSED: grey,
  VALIDATED_BY_USER: green,
  VALIDATED_BY_POLICY: green,
  VALID: green,
  SYNTHETIC_START_CREATED: green,
  ASSIGNED: white,
  TIME_VALID: white,
  default: white,
};

/**
 * Colours with the same meaning on every screen. Use `theme.palette.rankColors.first`, or `color: 'rankColors.first'`
 * in `sx`.
 */
export const semanticColors = {
  custom: {
    modalBackground: '#393939',
    containerBackground: '#505050',
    drawerBackground: '#252427',
    menuBackground: '#252526',
    sideMenuBackground: '#333333',
    tabBackground: '#1e1e1e',
    tabActiveIcons: '#1970ff',
    tabInactiveIcons: '#A2A5A7',
    activeIcon: '#1976d2',
    accent: '#e61e78',
    accentShadow: '#a81658',
    disabledBackground: 'rgba(255, 255, 255, 0.08)',
    infoBackgroundHover: '#cccccc',
    intervalChipBackground: '#D3D3D3',
  },
  ttRaceColors: { fastestLap: '#d261ff', normalLap: '#ffffff', totalTimeDefault: green },
  raceStatusColors: { started: 'green', notStarted: 'orange', notProcessingPassings: red, default: 'grey' },
  processPassingsStatusColors: { enabled: green, disabled: red },
  rankColors: {
    first: '#FFD700',
    second: '#C0C0C0',
    third: '#CD7F32',
    fourth: '#1976d2',
    fifth: '#9e9e9e',
    neutral: '#616161',
  },
  groupsColors: { timeAdds: '#1976d2', timeSubstracts: '#ff9800', neutral: grey },
  genderColors: { female: '#ff69b4', male: '#90CAF9', noGender: grey },
  participantStatusColors,
  passingStatusColors,
};
