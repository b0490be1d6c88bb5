export const START_TIME_HINT =
  'You can set individual start time for the participant. Start date will be taken from the race date. If you leave this field empty, the participant will start with the rest of the race.';
