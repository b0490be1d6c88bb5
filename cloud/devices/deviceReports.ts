import {
  parseJsonLine,
  readingOfLine,
  statusOfLine,
  type ReaderStatus,
} from '../../renderer/domain/formats/readingLine';
import type { Cloud } from '../cloudService';
import { readBody, sendJson, type Route } from '../server/http';
import type { DeviceReadings } from './deviceReadings';

const MAX_REPORT_BYTES = 1024 * 1024;
/** A device that sends no report for this long is offline. */
const SILENCE_MS = 15_000;

/**
 * Accepts lines of the reader protocol, sent with the device's key. The response contains a waiting command, if there
 * is one.
 */
export class DeviceReports {
  /** `reportedAt` comes from a monotonic clock. */
  readonly #statuses = new Map<string, ReaderStatus & { reportedAt: number }>();
  readonly #commands = new Map<string, string>();

  constructor(
    private readonly cloud: Cloud,
    private readonly readings: DeviceReadings,
  ) {}

  /** Returns null while the device is offline. */
  statusOf(deviceToken: string): ReaderStatus | null {
    const status = this.#statuses.get(deviceToken);
    return status && performance.now() - status.reportedAt < SILENCE_MS ? status : null;
  }

  /** Replaces a command that is still waiting. */
  queueCommand(deviceToken: string, command: string): void {
    this.#commands.set(deviceToken, command);
  }

  readonly route: Route = async ({ request, response }) => {
    const { devices, notifications } = this.cloud;
    if (!devices.ofRequest(request)) return sendJson(response, 401, { message: 'No device has this key.' });
    const lines = (await readBody(request, MAX_REPORT_BYTES))
      .split('\n')
      .filter((line) => line.trim() !== '');
    // On a slow connection, the device may have joined or left an event while its report was being sent.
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
