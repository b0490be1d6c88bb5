import {
  parseJsonLine,
  readingOfLine,
  statusOfLine,
  type ReaderStatus,
} from '../../renderer/domain/formats/readingLine';
import type { Cloud } from '../cloudService';
import { readBody, sendJson, type Route } from '../server/http';
import type { DeviceReadings } from './deviceReadings';

const LARGEST_REPORT = 1024 * 1024;
/** A device that has not reported for so long is offline. */
const SILENCE_MS = 15_000;

/** Where devices post the lines of the reader protocol with their key, and get a waiting command back. */
export class DeviceReports {
  /** With the moment of the report, on a clock that nobody sets. */
  readonly #statuses = new Map<string, ReaderStatus & { reportedAt: number }>();
  readonly #commands = new Map<string, string>();

  constructor(
    private readonly cloud: Cloud,
    private readonly readings: DeviceReadings,
  ) {}

  /** Null while the device is offline. */
  statusOf(deviceToken: string): ReaderStatus | null {
    const status = this.#statuses.get(deviceToken);
    return status && performance.now() - status.reportedAt < SILENCE_MS ? status : null;
  }

  /** It takes the place of one that still waits. */
  leaveCommand(deviceToken: string, command: string): void {
    this.#commands.set(deviceToken, command);
  }

  readonly route: Route = async ({ request, response }) => {
    const { devices, notifications } = this.cloud;
    if (!devices.ofRequest(request)) return sendJson(response, 401, { message: 'No device has this key.' });
    const lines = (await readBody(request, LARGEST_REPORT)).split('\n').filter((line) => line.trim() !== '');
    // On a slow line the device may have joined or left an event meanwhile.
    const device = devices.ofRequest(request)!;
    const { device_token, company, event_token } = device;

    const objects = lines.map((line) => parseJsonLine(line) ?? {});
    const statuses = objects.flatMap((fields) => statusOfLine(fields) ?? []);
    const readings = objects.flatMap((fields) => readingOfLine(fields) ?? []);
    const status = statuses.at(-1) ?? this.#statuses.get(device_token);
    if (status) this.#statuses.set(device_token, { ...status, reportedAt: performance.now() });

    const added = this.readings.add(device, readings);
    if (event_token && device.process_passings) {
      for (const reading of added) {
        notifications.send(company, event_token, { notification: 'cloud_passing_processed', ...reading });
      }
    }
    const command = this.#commands.get(device_token) ?? null;
    this.#commands.delete(device_token);
    sendJson(response, 200, { command, unreadable: lines.length - statuses.length - readings.length });
  };
}
