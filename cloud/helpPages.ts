import { sendHtmlPage } from './server/htmlPage';
import type { Route } from './server/http';

/** By the names that the application's "Learn more" links end with. */
const TOPICS = {
  'create-event': {
    title: 'Create an event',
    text: 'An event holds all races of one day or weekend. A name and a date are enough to begin. Then come, in this order: checkpoints, races, participants. The <a href="/help/welcome-guide">Welcome Guide</a> leads through them.',
  },
  'welcome-guide': {
    title: 'The Welcome Guide',
    text: 'The guide opens with an event until you close its tab. Follow the card marked "Next best action": <a href="/help/checkpoints">checkpoints</a>, a <a href="/help/create-races">race</a>, which brings its first segments along, <a href="/help/add-participants">participants</a>, a <a href="/help/timing-devices-integration/connecting-local-devices">reader</a>, and the <a href="/help/races/classical-race-dashboard">race dashboard</a>. Without a reader you can type the bibs there. Finishers then show on <a href="/help/screens">live screens</a>, and "Cloud readiness" <a href="/help/publishing-in-the-tavik-omnivo/publishing-the-event">publishes</a> the results.',
  },
  checkpoints: {
    title: 'Checkpoints',
    text: 'A checkpoint is a place where times are taken; several races may share it. Within its bounce time, a participant who is read again counts once.',
  },
  'create-races': {
    title: 'Races',
    text: 'Add the checkpoints in the order in which participants pass them, each with its role; the finish comes last. On race day, open the race with the switch beside its clock and set its start time: readings of a closed race are kept, but do not count.',
  },
  'course-designer': {
    title: 'The course and the live map',
    text: 'Click the map to draw the route, or upload a GPX or KML file. Drag a point to move it, double-click it to delete it. Then place the checkpoints: with at least one intermediate checkpoint on the route, the race dashboard offers the live map, on which participants move on at the pace of their last stretch. Without internet the map has no background and place names cannot be searched; all else works, and a place can be typed as "latitude, longitude".',
  },
  'laps-races': {
    title: 'Laps races and time trials',
    text: 'Add the sectors in the order in which they are passed, and last the lap gate, which closes each lap. Keep the bounce time of the gate below the fastest lap. The checkered flag goes up by itself when the race is set so, and follows readings that come late. In a race for a time you can also pause the clock, and press the right mouse button on a participant to make him the winner.',
  },
  'races/classical-race-dashboard': {
    title: 'Run the race',
    text: 'First connect and start your readers on the Devices tab. Then, on the race dashboard, open the race with the switch "Process passings" and set its start time: "Now" takes this moment. Readings of a closed race are kept, but do not count. To time somebody by hand, type the bib and press Enter.',
  },
  'understanding-segments': {
    title: 'What segments are for',
    text: 'A segment is the way between two checkpoints, with times and places of its own. The race order segment decides the results: from the gunshot for gun times, from the start line for chip times.',
  },
  'create-segments': {
    title: 'Create segments',
    text: 'Choose where the segment begins and ends. With its discipline and length, the pace is shown too. Each race has one race order segment.',
  },
  'race-results': {
    title: 'Results and podiums',
    text: 'Results follow the race order segment and include penalties and bonuses. Choose a scope and a group to see its podium; a green dot marks those that are full, and Export makes the sheets for the ceremony. Click a part of the ring to list only these participants. The list is exported page by page: choose up to 1,000 rows a page.',
  },
  'race-segment': {
    title: 'Results of a segment',
    text: 'Times and places over one segment, as they were run: penalties and bonuses stand beside the name, but count only in the results of the race.',
  },
  'time-visualization': {
    title: 'Segment and lap times',
    text: 'Each participant has a bar with one colour for each segment or lap. A missing colour is a missed reading; a lap twice as long as the others is most likely two. A double click opens the participant. Switch the whole-race segment off to compare the splits alone.',
  },
  'data-collection': {
    title: 'How times come in',
    text: 'A reading counts when its checkpoint and its race are open and its chip or bib belongs to a participant of that race. The event dashboard lists every reading and tells why one does not count.',
  },
  'create-team-cup': {
    title: 'Create a team cup',
    text: 'A cup ranks the teams of one or more races. Participants whose “Team” is the same, in capitals or not, are one team. Its roster are the members who are in the eligible group, within the ages and of the gender of the cup; whose age is unknown is outside any age filter. A team is eligible when its roster has the size and the mix that you ask for, and you have not excluded it. The tab “Eligible” of the cup tells why a team is not. While results are published by themselves, the standings of all cups go with them.',
  },
  'team-cup-scoring': {
    title: 'How a team cup is scored',
    text: 'In each race the best finishers of the roster score: as many as you set, or all. A race counts for a team that has so many there (with “All members classify”: the minimum of members), and a team is classified once a race counts for it, and every mandatory one. By position, a team gets minus the sum of its ranks; by points table, the points of its ranks; by time, the sum, average or median of its times, and the shortest wins. The races that count are added up, each times its weight. By position and by time a missing result never helps: the team with more counted races comes first and, where ranks or times are summed, the one with more scorers. Between equal teams the tie-breakers decide, in their order: the best single rank, the best finisher who did not score, the most finishers, the summed time of the scorers, or the races won against each other. Teams that are still equal share a rank. Score a laps race by position or points: a lapped finisher has a shorter time.',
  },
  'add-participants': {
    title: 'Add participants',
    text: 'A participant needs a name, a bib number and a race: without a race, no reading counts. The chip code lets readers know him; a bib can also be typed when he passes. Readings from before he was added become his.',
  },
  'import-participants': {
    title: 'Import participants from a list',
    text: 'Choose a CSV or TXT file whose cells are separated by commas, semicolons or bars, and tell what each column holds. The bib is the key: a known bib is updated, and an empty cell leaves what is stored. So the same list can be imported again whenever the organiser sends a newer one.',
  },
  'reference-table': {
    title: 'The table of chips and bibs',
    text: 'Upload the CSV file that came with the chips; its header row names a chip column and a bib column. A bib may have several chips. A reading is looked up in this table first, then among the chips of the participants. Readings from before a change keep their owner until you reprocess them.',
  },
  'organize-participants': {
    title: 'Organize participants',
    text: 'Click a part of a ring to list only these participants. A double click opens one. Choose several with Ctrl or Shift, and press the right mouse button to change their status.',
  },
  'participant-passings': {
    title: 'Passings of a participant',
    text: 'Every reading is kept, and its status tells whether it counts. Press the right mouse button on one to take it back or to let it count. A passing added by hand comes before what readers saw at the same checkpoint.',
  },
  pexla: {
    title: 'Judges on the course',
    text: 'A judge’s app is a cloud device of the model Pexla: add it on the page of devices, then to the event. With its key as "Authorization: Bearer …" it posts JSON to /judges/actions: an action_id of its own, an action_type (PENALTY_BONUS with bib and seconds, STATUS_CHANGE with bib and status, RACE_NOTIFICATION with notification_title, or TEAM_CHAT with chat_message), and if it likes judge_name, reason and timestamp. An action that is sent again counts once. It reads the chat at /judges/chat?after=0.',
  },
  'event-dashboard': {
    title: 'Event dashboard',
    text: 'Every reading of the event stands here, the latest first, also those that count nowhere: their status tells why. Mend the cause, such as a missing chip code or a closed race, then press the right mouse button on the reading and reprocess it. The magnifier of a checkpoint tells who is still missing there; a closed checkpoint or race can be reset.',
  },
  'race-simulation': {
    title: 'Rehearse race day',
    text: 'The simulator opens the chosen races, starts them and plays made-up readings for some of their participants, faster than the clock. They are stored like real ones: press Reset afterwards, which deletes all passings and the start time of the chosen races. A published event cannot be simulated.',
  },
  screens: {
    title: 'Screens and kiosks',
    text: 'Open “Screens &amp; kiosks” in the menu at the top right, launch a screen, and open its link on any TV or tablet in the network of the race laptop; the server link lists them all. The access code is asked once a day. On this network the lock is a curtain, not a secret: the code reaches every browser that opens a link, so whoever is on the network can read what screens show, but can change nothing and gets no contact data. A display counts the race time on its own clock: set date, time and time zone of each one like those of the laptop. A display that loses the network says so and comes back by itself.',
  },
  'timing-devices-integration/introduction-to-timing-devices': {
    title: 'Timing devices',
    text: 'A device sends the chips that it reads, each with its time. Add it from the Devices menu or the Welcome Guide and give it its checkpoints; then connect and start it on the Devices tab, as told for <a href="/help/timing-devices-integration/connecting-local-devices">local readers and the practice reader</a> and for <a href="/help/timing-devices-integration/connecting-cloud-devices">cloud devices</a>. Its readings count while "Process" is on; within its bounce time, a participant who is read again counts once. Of a chip that lies beside a local reader, only the first ten seconds, one reading a minute and the last one are kept.',
  },
  'timing-devices-integration/connecting-local-devices': {
    title: 'Readers on the local network',
    text: 'Switch "Configuration pending" off and give the reader its IP address and port. On the Devices tab, choose "Connect" in its menu, then "Start". With the address 0.0.0.0 this computer waits for the reader to call. A lost line is tried again by itself; fetch what was read meanwhile with "Rewind". To change the settings, stop the reader and switch "Process" off. Every model is spoken to in the <a href="/help/reader-protocol">reader protocol of TVK</a>: a reader that does not speak it needs a bridge. To try it without one, run <code>npm run reader</code> and add a reader at 127.0.0.1, port 10000.',
  },
  'timing-devices-integration/connecting-cloud-devices': {
    title: 'Devices in the cloud',
    text: 'Add the device on the <a href="/account/devices">page of your devices</a> and give it the key that is shown there. It then stands under "Cloud" in the Devices menu, and can belong to one event at a time. Readings that come while this computer has no line are fetched when it is back. To try it without a box, run <code>npm run reader -- --key KEY</code>.',
  },
  'timing-devices-integration/rewind-passings': {
    title: 'Rewind passings',
    text: 'A device sends the readings of up to 24 hours once more. Those that were missing are stored; those that were there still count once.',
  },
  vistrel: {
    title: 'Finish cameras',
    text: [
      'Add the camera, of the model Vistrel, on the <a href="/account/devices">page of your devices</a>, then choose it under "Cloud" in the Devices menu and give it its checkpoint. For a doubtful finish, press the right mouse button on the passing and choose "Watch video". Camera and timing computer must agree on the time. Footage is kept for seven days.',
      'A camera posts with the header <code>Authorization: Bearer KEY</code>: to <code>/cameras/begin</code>, which answers the <code>id</code> of the recording; then each finished HLS segment (H.264 in a transport stream), in order, to <code>/cameras/segment/ID?start=2024-05-01T08:15:30.000Z&amp;seconds=2</code>, with <code>&amp;discontinuity</code> where its own timestamps begin anew; last to <code>/cameras/end/ID</code>.',
    ].join('</p><p style="overflow-wrap: anywhere">'),
  },
  'reader-protocol': {
    title: 'The reader protocol',
    text: [
      'Over TCP, in UTF-8: one JSON object a line, of at most 4,096 characters. Times are the local wall clock.',
      'The reader begins with its status and repeats it at each change: <code>{"type":"status", "reading":false}</code>. As far as it knows them it adds <code>battery</code> (percent), <code>voltage</code>, <code>temperature</code> (°C), <code>charging</code>, a text <code>detail</code>, and <code>"ntp":true</code> when a time server sets its clock.',
      'A reading: <code>{"tagStr":"E200A1", "timestamp":"2024-05-01;10:15:30.250"}</code>.',
      'TVK sends <code>{"command":"START"}</code>, and likewise STOP; START_ and STOP_ with READER_1, READER_2 or BOTH_READERS; SYNC_CLOCK with a <code>time</code> in the form of a timestamp; and <code>REWIND;2024-05-01T08:00:00;2024-05-01T12:30:00</code>, upon which the reader sends the readings of these seconds again.',
      'A cloud device posts the same lines to <code>/devices/report</code> at least every ten seconds, with the header <code>Authorization: Bearer KEY</code>. The answer holds a waiting <code>command</code>: START, STOP or null.',
    ].join('</p><p style="overflow-wrap: anywhere">'),
  },
  'event-settings': {
    title: 'Event settings',
    text: 'Timekeeping decides how exact times are shown everywhere. The gender mapping lists the words of your files for men and for women, separated by commas. Changes count after Save; custom fields are added at once. Resetting an event deletes its passings and keeps its participants.',
  },
  groups: {
    title: 'Groups',
    text: 'Add a blank row, choose its label cell and type: Enter stores it. The time difference is added to the times of the members, so a wave that starts ten minutes after the gun has -600. The right mouse button deletes a group, once it has no members.',
  },
  'age-groups': {
    title: 'Age groups',
    text: 'Give each age group a code, a gender and its ages. The chart shows the ages that have no group, or more than one. Apply to participants then gives everybody his group by birth date, gender and race, and lists who got none. Ready-made lists come from the file age-groups.json in the folder of the stand-in for the cloud.',
  },
  assistant: {
    title: 'Link an assistant',
    text: 'The robot in the footer is green while an AI assistant may work on your events; its panel tells what it may do and until when, and cuts the link. The stand-in for the cloud makes such a link on its page /link, and serves no assistant.',
  },
  'publishing-in-the-tavik-omnivo/publishing-the-event': {
    title: 'Publish the event',
    text: 'An event with a race can be published: it gets a public page, whose link is shown then. This cannot be undone, locks its name, edition and date, and ends simulations, so rehearse first. After that, "Participants" sends the list of participants and "Results" those of a race, as they stand at that moment; or let the event <a href="/help/publication-updates">publish by itself</a>.',
  },
  'web-app': {
    title: 'The web app',
    text: 'The same events open in a browser, at the address that TVK prints when it starts. Only there can an event be deleted or cloned, or a published one be reset. With the stand-in for the cloud it works on this computer only, while TVK runs, and for the account that is open there. A screen’s cloud link works in the same way: it follows the race within about five seconds, and the cloud checks its access code.',
  },
  'publication-updates': {
    title: 'Publish by itself',
    text: 'A published event sends its participants, progress and results to its public page a short while after they changed, each as you choose.',
  },
};

/** The Welcome Guide asks for these topics by other names. */
const OTHER_NAMES: Record<string, keyof typeof TOPICS> = {
  'checkpoints/understanding-checkpoints': 'checkpoints',
  'races/creating-races': 'create-races',
  'segments/creating-segments': 'create-segments',
  'participant-management/manually-adding-participants': 'add-participants',
  'groups-and-age-groups/age-groups': 'age-groups',
  'team-cups/creating-a-team-cup': 'create-team-cup',
  'races/course-designer': 'course-designer',
  'collecting-and-managing-timing-data/race-simulation': 'race-simulation',
  'collecting-and-managing-timing-data/screens': 'screens',
  'segments/time-visualization': 'time-visualization',
  'races/classical-race-map-view-predictive-tracking': 'course-designer',
  'classification-and-results-processing/viewing-race-results': 'race-results',
};

const entries = Object.entries(TOPICS);
const pages = [
  ...entries,
  ...Object.entries(OTHER_NAMES).map(([name, topic]) => [name, TOPICS[topic]] as const),
];
const contents = entries.map(([name, { title }]) => `<p><a href="/help/${name}">${title}</a></p>`).join('');

/** A short help, until the settings name a real one. */
export const helpPages: [string, Route][] = [
  ['GET /help', ({ response }) => sendHtmlPage(response, 'Help', contents)],
  ...pages.map(([name, { title, text }]): [string, Route] => [
    `GET /help/${name}`,
    ({ response }) => sendHtmlPage(response, title, `<p>${text}</p><p><a href="/help">More help</a></p>`),
  ]),
];
