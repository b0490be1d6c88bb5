import type { TFunction } from 'i18next';
import { isLocalReader, nameWithAddress, nameWithPlaces } from '../../domain/rules/deviceRecord';
import type { ReaderAddresses } from '../../domain/stores/readerAddresses';
import type { Choice } from '../../ui/dialogs/ChoiceField';
import { errorText } from '../../ui/toasts/toasts';
import { deviceTitle } from '../device-cards/deviceCardModel';
import type { EventDevice } from '../provider/devicesState';

/** Names the reader, its checkpoints and its trouble; null while it has none. */
export function readerNotice(
  device: EventDevice,
  options: readonly Choice[],
  t: TFunction,
  addresses: ReaderAddresses = {},
): string | null {
  const { device_token, device_status, error, missing_since, checkpoints } = device;
  if (!isLocalReader(device) || !error) return null;
  const places = options.filter(({ value }) => checkpoints?.includes(value)).map(({ label }) => label);
  const name = nameWithAddress(deviceTitle(device, t), addresses[device_token]);
  const time = missing_since?.slice(11, 19);
  const isFetchable = device_status !== 'STAND_BY';
  return [
    `${nameWithPlaces(name, places)}: ${errorText(error)}`,
    time && isFetchable && t('What it has read since {{time}} is fetched when the line is back.', { time }),
    time && !isFetchable && t('Whoever has passed it since {{time}} may be missing.', { time }),
  ]
    .filter(Boolean)
    .join(' ');
}
