/*
 * Lists the reader models that the program knows without asking a server. Each entry is built by
 * `reader`, which fills in the values that the models share and lets the entry override them.
 */
import { readerIcon } from './readerIcon';

export type DeviceCatalogEntry = {
  device_token: string;
  device_name: string;
  device_model: string;
  device_icon_url: string;
  device_type: string;
  device_interface: string;
  device_beta: boolean;
  /** Whether the model is only announced, and cannot be added yet. */
  device_soon: boolean;
  /**
   * Models without a default address or port leave these fields undefined.
   */
  default_ip_address?: string;
  default_port?: number;
};

/**
 * The outer freeze protects only the list, while `reader` freezes each entry. Calling `reader`
 * above its definition works because function declarations are hoisted; a `const` arrow function
 * would throw here.
 */
export const LOCAL_DEVICE_CATALOG: readonly DeviceCatalogEntry[] = Object.freeze([
  reader('2', 'Drelix', { device_model: 'Drelix ONE', device_icon_url: readerIcon('D1', '#1970ff') }),
  reader('1', 'Zentro 5', { device_icon_url: readerIcon('Z5', '#e61e78') }),
  reader('6', 'LLRP Reader', { device_icon_url: readerIcon('LL', '#00c853'), default_port: 5084 }),
  reader('3', 'RACE RESULT Decoder', { device_icon_url: readerIcon('RR', '#ff9800'), device_beta: true }),
  reader('8', 'MYLAPS Toolkit', {
    device_model: 'MYLAPS Toolkit TCP/IP Exporter',
    device_icon_url: readerIcon('ML', '#fdd835'),
    device_beta: true,
    default_ip_address: '0.0.0.0',
    default_port: 3097,
  }),
  reader('5', 'Feibot F800', {
    device_icon_url: readerIcon('F8', '#90caf9'),
    device_beta: true,
    default_port: 3333,
  }),
  reader('9', 'Ultra RFID', {
    device_model: 'Ultra RFID Timing',
    device_icon_url: readerIcon('UR', '#d261ff'),
    device_beta: true,
    default_port: 23,
  }),
  reader('7', 'Westhold IDEC', {
    device_icon_url: readerIcon('WI', '#26c6da'),
    device_beta: true,
    default_port: 10001,
  }),
]);
/**
 * The model falls back to the name, so renaming "Feibot F800" would also change its model, which
 * must equal `FEIBOT_MODEL`.
 */
function reader(
  device_token: string,
  device_name: string,
  details: Partial<DeviceCatalogEntry> & Pick<DeviceCatalogEntry, 'device_icon_url'>,
): DeviceCatalogEntry {
  // `details` comes last to win over the defaults: "Drelix" gets the model "Drelix ONE" instead of
  // its name.
  return Object.freeze({
    device_token,
    device_name,
    device_model: device_name,
    device_type: 'RFID Reader',
    device_interface: 'TCPSOCKET',
    device_beta: false,
    device_soon: false,
    ...details,
  });
}
