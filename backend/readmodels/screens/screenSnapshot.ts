import type { EventScreen, Participant } from '../../../renderer/domain/generated/records';
import type {
  RegistrationsView,
  ScreensSnapshotPayload,
} from '../../../renderer/domain/results/screensSnapshot';
import { isShownInCloud, kioskFieldsOf } from '../../../renderer/domain/contracts/screenOptions';
import type { EventModel } from '../eventModel';
import { buildView, eventBlockOf, type ScreenViewOptions } from './screenView';

const ALWAYS_SHOWN = ['bib', 'name', 'lastname', 'gender'] as const;

/** Everything that the cloud shows to people who enter this screen's code. */
export function screenSnapshot(
  model: EventModel,
  options: ScreenViewOptions,
): ScreensSnapshotPayload<object> {
  const { access_code: _secret, ...screen } = options.screen;
  const view_key = screen.screen_token ?? '';
  return {
    event: eventBlockOf(model),
    screens: [{ ...screen, view_key }],
    views: { [view_key]: cloudViewOf(model, options) },
  };
}

function cloudViewOf(model: EventModel, options: ScreenViewOptions): object {
  const { screen } = options;
  if (!isShownInCloud(screen)) return {};
  return screen.screen_type === 'bib-check' ? registrationsView(model, screen) : buildView(model, options);
}

/** Contains only the fields that the kiosk shows, because this view is sent to the cloud. */
function registrationsView({ data, races }: EventModel, screen: EventScreen): RegistrationsView {
  const chosen = kioskFieldsOf(screen.kiosk_fields).map(({ value }) =>
    value === 'race' ? 'race_token' : value,
  );
  const fields = [...ALWAYS_SHOWN, ...chosen];
  const shownOf = (participant: Participant): Participant =>
    Object.fromEntries(fields.map((field) => [field, participant[field] || undefined]));
  return {
    participants: [...data.participants.values()].map(shownOf),
    races: races.map(({ token, race }) => ({ race_token: token, name: race.name })),
    gender_mapping: data.event.gender_mapping,
  };
}
