import type { TFunction } from 'i18next';
import { isLocalReader, nameWithAddress, nameWithPlaces } from '../../domain/rules/deviceRecord';
import type { ReaderAddresses } from '../../domain/stores/readerAddresses';
import type { Choice } from '../../ui/dialogs/ChoiceField';
import { errorText } from '../../ui/toasts/toasts';
import { deviceTitle } from '../device-cards/deviceCardModel';
import type { EventDevice } from '../provider/devicesState';

/**
 * Returns a name such as "Drelix 192.168.1.12:10000 (Finish)". The address is included only if several readers have the
 * same name.
 */
export function readerName(
  device: EventDevice,
  options: readonly Choice[],
  t: TFunction,
  addresses: ReaderAddresses,
): string {
  const { device_token, checkpoints } = device;
  const places = options.filter(({ value }) => checkpoints?.includes(value)).map(({ label }) => label);
  return nameWithPlaces(nameWithAddress(deviceTitle(device, t), addresses[device_token]), places);
}

/** What happens to missed readings, or null if no readings were missed. */
function outcomeOf({ missing_since, device_status }: EventDevice): string | null {
  if (!missing_since) return null;
  return device_status === 'STAND_BY'
    ? 'Participants who have passed since {{time}} may be missing.'
    : 'Readings since {{time}} are fetched when the connection is back.';
}

/** Returns one line for each problem, with the names of all readers that have it. */
export function readerNotices(
  devices: readonly EventDevice[],
  options: readonly Choice[],
  t: TFunction,
  addresses: ReaderAddresses = {},
): string[] {
  const readersByProblem = new Map<string, EventDevice[]>();
  for (const device of devices) {
    if (!isLocalReader(device) || !device.error) continue;
    const problem = `${device.error} ${outcomeOf(device)}`;
    readersByProblem.set(problem, [...(readersByProblem.get(problem) ?? []), device]);
  }
  return [...readersByProblem.values()].map((readers) => {
    const names = readers.map((reader) => readerName(reader, options, t, addresses)).join(', ');
    const notice = `${names}: ${errorText(readers[0]!.error)}`;
    const outcome = outcomeOf(readers[0]!);
    const [earliest] = readers.map(({ missing_since }) => missing_since).sort();
    return outcome ? `${notice} ${t(outcome, { time: earliest?.slice(11, 19) })}` : notice;
  });
}
