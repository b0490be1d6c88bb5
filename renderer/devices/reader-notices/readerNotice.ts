import type { TFunction } from 'i18next';
import { isLocalReader, nameWithAddress, nameWithPlaces } from '../../domain/rules/deviceRecord';
import type { ReaderAddresses } from '../../domain/stores/readerAddresses';
import type { Choice } from '../../ui/dialogs/ChoiceField';
import { errorText } from '../../ui/toasts/toasts';
import { deviceTitle } from '../device-cards/deviceCardModel';
import type { EventDevice } from '../provider/devicesState';

/** "Drelix 192.168.1.12:10000 (Finish)": as it is told apart from the others now. */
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

/** Names the reader, its checkpoints and its trouble; null while it has none. */
export function readerNotice(
  device: EventDevice,
  options: readonly Choice[],
  t: TFunction,
  addresses: ReaderAddresses = {},
): string | null {
  const { device_status, error, missing_since } = device;
  if (!isLocalReader(device) || !error) return null;
  const time = missing_since?.slice(11, 19);
  const isFetchable = device_status !== 'STAND_BY';
  return [
    `${readerName(device, options, t, addresses)}: ${errorText(error)}`,
    time && isFetchable && t('What it has read since {{time}} is fetched when the line is back.', { time }),
    time && !isFetchable && t('Whoever has passed it since {{time}} may be missing.', { time }),
  ]
    .filter(Boolean)
    .join(' ');
}
