import { openCloudDatabase } from '../cloudDatabase';
import { CloudDevices, JUDGES_APP_MODEL } from '../devices/cloudDevices';

/** Adds a judge's app to the stand-in that keeps its data in `folder`. */
export function addTestJudge(
  cloud: { url: string; folder: string },
  company: string,
  eventToken: string | null,
) {
  const database = openCloudDatabase(cloud.folder);
  const devices = new CloudDevices(database);
  const device_serial_number = String(devices.ofCompany(company).length);
  const { device_token, key } = devices.add({
    company,
    device_name: 'Phone',
    device_model: JUDGES_APP_MODEL,
    device_serial_number,
  })!;
  devices.attach(device_token, eventToken);
  database.close();

  const headers = { Authorization: `Bearer ${key}` };
  return {
    device_token,
    post: async (action: object) =>
      (await fetch(`${cloud.url}/judges/actions`, { method: 'POST', headers, body: JSON.stringify(action) }))
        .status,
    async chat(): Promise<string[]> {
      const response = await fetch(`${cloud.url}/judges/chat`, { headers });
      const { messages } = (await response.json()) as { messages: Record<string, string>[] };
      return messages.map((message) => `${message.chat_sender_name}: ${message.chat_message}`);
    },
  };
}
