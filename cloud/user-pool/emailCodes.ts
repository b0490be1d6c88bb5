import { randomInt } from 'node:crypto';
import { PoolError } from './PoolError';

interface EmailCode {
  code: string;
  expiresAt: number;
  wrongTries: number;
}

const CODE_LIFETIME_MS = 24 * 3600 * 1000;
const MAX_WRONG_TRIES = 5;

/** Only the newest code of an address is valid, and it can be used only once. */
export class EmailCodes {
  private readonly codes = new Map<string, EmailCode>();

  issue(email: string): string {
    const code = String(randomInt(1_000_000)).padStart(6, '0');
    this.codes.set(email, { code, expiresAt: Date.now() + CODE_LIFETIME_MS, wrongTries: 0 });
    return code;
  }

  redeem(email: string, code: string): void {
    const sent = this.codes.get(email);
    if (!sent || sent.expiresAt < Date.now() || sent.wrongTries >= MAX_WRONG_TRIES) {
      throw new PoolError('ExpiredCodeException', 'Invalid code provided, please request a code again.');
    }
    if (sent.code !== code) {
      sent.wrongTries += 1;
      throw new PoolError('CodeMismatchException', 'Invalid verification code provided, please try again.');
    }
    this.codes.delete(email);
  }
}
