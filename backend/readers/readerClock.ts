import { formatSignedHms } from '../../renderer/domain/formats/formatSignedHms';
import { wallClockMillis } from '../../renderer/domain/formats/wallClock';

export const CLOCK_TOLERANCE_MS = 5000;
const SECOND = 1000;

export class ReaderClock {
  /** In milliseconds. 0 while the difference is small enough to ignore. */
  #ahead = 0;

  /** `time` is what the reader's clock shows now. */
  compare(time: string): void {
    const ahead = wallClockMillis(time)! - wallClockMillis(Date.now())!;
    const change = ahead - this.#ahead;
    if (Math.abs(ahead) <= CLOCK_TOLERANCE_MS) this.#ahead = 0;
    // A line that arrives late makes the reader's clock seem further behind than it is.
    else if (change >= SECOND || change < -CLOCK_TOLERANCE_MS) this.#ahead = ahead;
  }

  /** For example "00:03:00 ahead of". Null while the clock is right. */
  get error(): string | null {
    if (this.#ahead === 0) return null;
    const difference = formatSignedHms(Math.round(Math.abs(this.#ahead) / SECOND) * SECOND);
    return `${difference} ${this.#ahead > 0 ? 'ahead of' : 'behind'}`;
  }
}
