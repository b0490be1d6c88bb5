/** Messages between the main process and the window layer's script in a page. */

/** The global function through which the script sends messages. The script removes it from the page at once. */
export const POST_BINDING = 'tvkPost';

export const RECEIVER = 'tvkReceive';

export type FromPage =
  | { type: 'connected' }
  | { type: 'request'; id: number; channel: string; payload: unknown[] }
  | { type: 'notice'; channel: string; payload: unknown[] }
  | { type: 'visibility'; visible: boolean }
  | { type: 'focus' }
  | { type: 'open-window'; url: string }
  /** Includes the available area of the screen. Every new document sends this message too. */
  | { type: 'size'; width: number; height: number; free: { width: number; height: number } }
  | { type: 'menu-item'; menu: number; item: number }
  | { type: 'script-error'; name: string; message: string; stack: string | null };

export type ToPage =
  /** The binding now exists. The first document may have started without it. */
  | { type: 'connect' }
  | { type: 'menu'; menu: MenuTexts }
  | { type: 'environment'; environment: Record<string, string | undefined> }
  | { type: 'answer'; id: number; value: unknown }
  | { type: 'failure'; id: number; message: string }
  | { type: 'event'; channel: string; payload: unknown[] };

const BYTES = '$bytes';
const CHUNK = 0x8000;

function toBase64(bytes: Uint8Array): string {
  let text = '';
  for (let start = 0; start < bytes.length; start += CHUNK) {
    text += String.fromCharCode(...bytes.subarray(start, start + CHUNK));
  }
  return btoa(text);
}

/** JSON that can also contain bytes. */
export function encodeMessage(message: FromPage): string {
  return JSON.stringify(message, (_key, value: unknown) =>
    value instanceof Uint8Array ? { [BYTES]: toBase64(value) } : value,
  );
}

export function decodeMessage(text: string): FromPage {
  return JSON.parse(text, (_key, value: Record<string, unknown> | null) =>
    typeof value?.[BYTES] === 'string' ? new Uint8Array(Buffer.from(value[BYTES], 'base64')) : value,
  ) as FromPage;
}

export type MenuTexts = { label: string; items: (MenuItemText | 'separator')[] }[];

interface MenuItemText {
  label: string;
  accelerator?: string;
  standardAction?: string;
}
