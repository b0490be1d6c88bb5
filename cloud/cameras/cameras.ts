/*
 * Presents devices of the camera model as cameras that can be assigned to a checkpoint. The event
 * is kept with the device, while the checkpoint and a revision number are kept in a separate
 * table. `cameraOf` combines the two on reading, and `assign` writes both in one transaction, so
 * that they cannot drift apart halfway.
 */
import { createHash } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Cloud } from '../cloudService';
import { CAMERA_MODEL, type CloudDevice } from '../devices/cloudDevices';

const TABLE = `
  CREATE TABLE IF NOT EXISTS camera_assignments (
    device_token TEXT PRIMARY KEY REFERENCES devices ON DELETE CASCADE,
    checkpoint_token TEXT,
    revision INTEGER NOT NULL
  ) STRICT;
`;

export interface Assignment {
  eventToken: string;
  checkpointToken: string;
}

export interface Camera {
  id: string;
  device_token: string;
  name: string;
  revision: number;
  assignment: Assignment | null;
}

export class Cameras {
  constructor(private readonly cloud: Pick<Cloud, 'database' | 'devices'>) {
    cloud.database.exec(TABLE);
  }

  ofCompany(company: string): Camera[] {
    // Other devices give null, which becomes an empty list and disappears in `flatMap`.
    return this.cloud.devices.ofCompany(company).flatMap((device) => this.cameraOf(device) ?? []);
  }

  ofRequest(request: IncomingMessage): Camera | null {
    return this.cameraOf(this.cloud.devices.ofRequest(request));
  }

  /**
   * The new revision is counted from the camera passed in, so that must be freshly read. A camera
   * without a row counts as revision 1, and its first assignment stores 2. Removing an assignment
   * keeps the row, so the count goes on.
   */
  assign({ device_token, revision }: Camera, assignment: Assignment | null): void {
    const { database, devices } = this.cloud;
    database.transaction(() => {
      devices.attach(device_token, assignment?.eventToken ?? null, false);
      database
        .prepare('REPLACE INTO camera_assignments VALUES (?, ?, ?)')
        .run(device_token, assignment?.checkpointToken ?? null, revision + 1);
    })();
  }

  private cameraOf(device: CloudDevice | undefined): Camera | null {
    if (device?.device_model !== CAMERA_MODEL) return null;
    const { device_token, event_token: eventToken } = device;
    const stored = this.cloud.database
      .prepare('SELECT checkpoint_token, revision FROM camera_assignments WHERE device_token = ?')
      .get(device_token) as { checkpoint_token: string | null; revision: number } | undefined;
    const checkpointToken = stored?.checkpoint_token;
    // The id is a hash of the device token, so it stays the same without being stored. An
    // assignment needs both an event and a checkpoint.
    return {
      id: `cam_${createHash('sha256').update(device_token).digest('hex').slice(0, 32)}`,
      device_token,
      name: device.device_name,
      revision: stored?.revision ?? 1,
      assignment: eventToken && checkpointToken ? { eventToken, checkpointToken } : null,
    };
  }
}
