/**
 * Decides from pings and their answers whether a page has hung, without sending anything or
 * setting a timer itself. The caller calls tick() regularly, sends the sequence it returns, and
 * passes answers to notePong(). A ping unanswered for ackTimeoutMs counts as a miss but stays
 * stored, so that a late answer can still clear it. At missedPingLimit misses a failure is
 * returned, again on each active tick, until the misses are answered or forgotten or markAlerted()
 * is called. A reset discards this state, but not the sequence numbers.
 */
export interface LivenessPolicy {
  pingIntervalMs: number;
  ackTimeoutMs: number;
  missedPingLimit: number;
}

export type ResetReason = 'policy-changed' | 'inactive' | 'main-loop-gap';

export interface LivenessFailure extends LivenessPolicy {
  /**
   * Counted from the sending of the oldest missed ping, not from its expiry.
   */
  elapsedMs: number;
  /**
   * How long the ping that expired last had waited at that moment. It does not grow afterwards.
   */
  pendingPingElapsedMs: number;
  /**
   * Stops at missedPingLimit, even if more pings stay unanswered.
   */
  consecutiveMissedPings: number;
  lastPongAgeMs: number | null;
  lastAckLatencyMs: number | null;
  latePongCount: number;
  lastAckSequence: number | null;
  latestIssuedSequence: number;
  clock: 'monotonic';
}

export interface LivenessTickResult {
  sequence: number | null;
  failure: LivenessFailure | null;
  resetReason: ResetReason | null;
  /**
   * Set only together with 'main-loop-gap'. Negative if the clock went backwards.
   */
  schedulerGapMs: number | null;
}

export interface PongAcknowledgement {
  late: boolean;
  /**
   * True only if this answer cleared earlier misses, whereas canDismissWarning is also true when
   * there were none.
   */
  recovered: boolean;
  canDismissWarning: boolean;
  outstandingMissedPings: number;
  acknowledgedSequence: number;
  latestIssuedSequence: number;
  pendingSequence: number | null;
  ackLatencyMs: number;
  latePongCount: number;
}

interface LivenessProbe {
  sequence: number;
  sentAt: number;
  expired: boolean;
}

/**
 * A function, so that each reset starts with a new object and no old value survives.
 */
const freshFigures = () => ({
  pending: null as LivenessProbe | null,
  active: false,
  lastTickAt: null as number | null,
  lastPingAt: null as number | null,
  lastPongAt: null as number | null,
  firstMissedAt: null as number | null,
  missed: 0,
  alerted: false,
  lastExpiredElapsedMs: 0,
  lastAckLatencyMs: null as number | null,
  latePongCount: 0,
});

/** Tracks pings to the page. All times come from a monotonic clock. */
export class RendererLivenessMonitor {
  /**
   * Unanswered pings, both pending and expired, in the order they were sent.
   */
  private readonly probes = new Map<number, LivenessProbe>();
  private figures = freshFigures();
  /** Never reset, so that responses to earlier pings are recognised and ignored. */
  private sequence = 0;
  /**
   * Also survives a reset, and only grows, because notePong ignores answers at or below it.
   */
  private lastAckSequence = 0;

  constructor(
    private readonly clock: () => number,
    private policy: LivenessPolicy,
  ) {}

  reset(): void {
    this.probes.clear();
    this.figures = freshFigures();
  }

  tick(active: boolean, policy: LivenessPolicy = this.policy): LivenessTickResult {
    const now = this.clock();
    let resetReason: ResetReason | null = null;
    let schedulerGapMs: number | null = null;

    if (!isSamePolicy(policy, this.policy)) {
      this.reset();
      // Copied, so that a caller who later changes its object still causes a policy reset.
      this.policy = { ...policy };
      resetReason = 'policy-changed';
    }
    if (!active) {
      // Only the first inactive tick after an active one reports a reset; the following ones
      // return nothing.
      if (this.figures.active) {
        this.reset();
        resetReason = 'inactive';
      }
      return { sequence: null, failure: null, resetReason, schedulerGapMs: null };
    }

    // A delay in this process's own event loop must not count against the page.
    const { lastTickAt } = this.figures;
    if (lastTickAt !== null && (now < lastTickAt || now - lastTickAt > this.policy.ackTimeoutMs)) {
      schedulerGapMs = now - lastTickAt;
      this.reset();
      resetReason = 'main-loop-gap';
    }
    this.figures.active = true;
    this.figures.lastTickAt = now;
    // Must come before nextPing(), which sends nothing while a ping is pending.
    this.expirePending(now);
    return { sequence: this.nextPing(now), failure: this.failure(), resetReason, schedulerGapMs };
  }

  /** The next ping waits for the usual interval. */
  cancelSend(sequence: number): void {
    this.probes.delete(sequence);
    if (this.figures.pending?.sequence === sequence) this.figures.pending = null;
  }

  notePong(sequence: unknown): PongAcknowledgement | null {
    const { figures } = this;
    if (!Number.isSafeInteger(sequence) || !figures.active) return null;
    const acknowledged = sequence as number;
    const probe = this.probes.get(acknowledged);
    const now = this.clock();
    if (acknowledged <= this.lastAckSequence || !probe || now < probe.sentAt) return null;

    const ackLatencyMs = now - probe.sentAt;
    // An answer may arrive after the timeout but before the tick that would expire the ping. It is
    // late, yet never counted as a miss.
    const late = probe.expired || ackLatencyMs >= this.policy.ackTimeoutMs;
    // Read before recountMisses() changes the count.
    const hadMisses = figures.alerted || figures.missed > 0;

    this.lastAckSequence = acknowledged;
    figures.lastPongAt = now;
    figures.lastAckLatencyMs = ackLatencyMs;
    if (late) figures.latePongCount++;
    if (figures.pending === probe) figures.pending = null;
    // An answer to ping 3 also settles pings 1 and 2, because the page was alive after them. An
    // answer to ping 1 leaves 2 and 3 open.
    for (const stored of [...this.probes.keys()]) if (stored <= acknowledged) this.probes.delete(stored);
    this.recountMisses();

    const canDismissWarning = figures.missed === 0;
    if (canDismissWarning) figures.alerted = false;
    return {
      late,
      recovered: hadMisses && canDismissWarning,
      canDismissWarning,
      outstandingMissedPings: figures.missed,
      acknowledgedSequence: acknowledged,
      latestIssuedSequence: this.sequence,
      pendingSequence: figures.pending?.sequence ?? null,
      ackLatencyMs,
      latePongCount: figures.latePongCount,
    };
  }

  /** The operator chose to wait. The next failure needs the same number of new misses. */
  forgetMisses(): void {
    // A ping still within its timeout is kept and can become the first new miss.
    for (const [sequence, { expired }] of this.probes) if (expired) this.probes.delete(sequence);
    this.figures.alerted = false;
    this.recountMisses();
  }

  /** Prevents further dialogs about this failure until a response has cleared the misses. */
  markAlerted(): void {
    this.figures.alerted = true;
  }

  failure(): LivenessFailure | null {
    const { active, alerted, missed, firstMissedAt, lastPongAt, lastAckLatencyMs, latePongCount } =
      this.figures;
    // markAlerted() hides the failure here, while misses go on being counted.
    if (!active || alerted || missed < this.policy.missedPingLimit || firstMissedAt === null) return null;
    const now = this.clock();
    return {
      ...this.policy,
      elapsedMs: now - firstMissedAt,
      pendingPingElapsedMs: this.figures.lastExpiredElapsedMs,
      consecutiveMissedPings: missed,
      lastPongAgeMs: lastPongAt === null ? null : now - lastPongAt,
      lastAckLatencyMs,
      latePongCount,
      lastAckSequence: this.lastAckSequence || null,
      latestIssuedSequence: this.sequence,
      clock: 'monotonic',
    };
  }

  private expirePending(now: number): void {
    const { pending } = this.figures;
    if (!pending || now - pending.sentAt < this.policy.ackTimeoutMs) return;
    // The probe stays in the map, where recountMisses() and a late answer can find it.
    pending.expired = true;
    this.figures.lastExpiredElapsedMs = now - pending.sentAt;
    this.figures.pending = null;
    this.countMiss(pending);
  }

  private countMiss(probe: LivenessProbe): void {
    // Probes are counted in sending order, so the first one to set this is the oldest miss.
    this.figures.firstMissedAt ??= probe.sentAt;
    this.figures.missed = Math.min(this.figures.missed + 1, this.policy.missedPingLimit);
  }

  private recountMisses(): void {
    this.figures.firstMissedAt = null;
    this.figures.missed = 0;
    for (const probe of this.probes.values()) if (probe.expired) this.countMiss(probe);
  }

  private nextPing(now: number): number | null {
    const { pending, lastPingAt } = this.figures;
    // An answered ping does not bring the next one forward: the interval runs from the last
    // sending.
    if (pending || (lastPingAt !== null && now - lastPingAt < this.policy.pingIntervalMs)) return null;
    const probe = { sequence: ++this.sequence, sentAt: now, expired: false };
    this.figures.pending = probe;
    this.figures.lastPingAt = now;
    this.probes.set(probe.sequence, probe);
    // Map keys come in insertion order, so the oldest go first. With a limit of 3, five probes are
    // kept, and an answer to a dropped one is ignored.
    for (const oldest of this.probes.keys()) {
      if (this.probes.size <= this.policy.missedPingLimit + 2) break;
      this.probes.delete(oldest);
    }
    return probe.sequence;
  }
}

function isSamePolicy(a: LivenessPolicy, b: LivenessPolicy): boolean {
  return (
    a.pingIntervalMs === b.pingIntervalMs &&
    a.ackTimeoutMs === b.ackTimeoutMs &&
    a.missedPingLimit === b.missedPingLimit
  );
}
