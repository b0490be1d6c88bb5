import { randomInt } from 'node:crypto';
import { PoolError } from './PoolError';

interface EmailCode {
  code: string;
  expiresAt: number;
  wrongTries: number;
}

const CODE_LIFE = 24 * 3600 * 1000;
const MAX_WRONG_TRIES = 5;

/** The codes on their way by e-mail. Only the newest one of an address counts, and only once. */
export class EmailCodes {
  private readonly codes = new Map<string, EmailCode>();

  issue(email: string): string {
    const code = String(randomInt(1_000_000)).padStart(6, '0');
    this.codes.set(email, { code, expiresAt: Date.now() + CODE_LIFE, wrongTries: 0 });
    return code;
  }

  /** Fails unless this is the code that was sent. */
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
