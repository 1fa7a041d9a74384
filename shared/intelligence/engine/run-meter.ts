/*
 * Counts the events of one send and notes when its milestones are first reached. count takes each
 * envelope, settle marks the end, and read combines both with the text received so far; it changes
 * nothing and can be called before the run is over.
 */
import type { RunStreamEnvelope } from '../streams'
import type { LatencyClock } from './latency'

const COUNTERS = {
  chunk: 'chunkEvents',
  reasoning_chunk: 'reasoningChunkEvents',
  phase: 'phaseEvents',
  init: 'initEvents',
  completion: 'completionEvents',
  data: 'dataEvents',
  tool_event: 'toolEvents',
  render_block: 'renderBlockEvents',
  warning: 'warningEvents',
  info: 'infoEvents',
  record_reserved: 'recordReservedEvents',
  record_update: 'recordUpdateEvents',
  resource_changed: 'resourceChangedEvents',
  provider_retry: 'providerRetryEvents',
} as const

type CountedEvent = keyof typeof COUNTERS
type Counter = (typeof COUNTERS)[CountedEvent] | 'otherEvents'

/**
 * Checks own keys only, so an event named 'toString' counts under otherEvents instead of matching
 * an inherited property.
 */
const isCounted = (event: string): event is CountedEvent => Object.hasOwn(COUNTERS, event)

const encoder = new TextEncoder()
/**
 * Counts UTF-8 bytes, not characters: 'é' is 2.
 */
const bytesOf = (text: string) => encoder.encode(text).length

/**
 * Compares with null explicitly because 0 is a valid time. A milestone not yet reached makes the
 * duration null.
 */
const between = (from: number | null, to: number | null) => (from === null || to === null ? null : to - from)

/** Measures one send on the page's side. */
export class RunMeter {
  #conversationIdAt: number | null = null
  #firstChunkAt: number | null = null
  #streamEndAt: number | null = null
  #settledAt: number | null = null
  #totalEvents = 0
  /**
   * Every counter starts at 0, so read also reports the kinds of event that never came.
   */
  readonly #counts: Record<Counter, number> = {
    ...(Object.fromEntries(Object.values(COUNTERS).map((name) => [name, 0])) as Record<Counter, number>),
    otherEvents: 0,
  }

  constructor(
    private readonly clock: LatencyClock,
    private readonly submitAt: number,
  ) {}

  count({ event }: RunStreamEnvelope, conversationId: string | null): void {
    this.#totalEvents += 1
    this.#counts[isCounted(event) ? COUNTERS[event] : 'otherEvents'] += 1
    // Each milestone keeps its first time; later events don't move it.
    if (conversationId !== null) this.#conversationIdAt ??= this.clock.now()
    if (event === 'chunk') this.#firstChunkAt ??= this.clock.now()
    // 'end' has no counter of its own, so it is also counted in otherEvents.
    if (event === 'end') this.#streamEndAt ??= this.clock.now()
  }

  /** The run has come to its end. */
  settle(): void {
    this.#settledAt ??= this.clock.now()
    // A run may settle without an 'end' event. The stream then ends at the moment of settling,
    // which makes renderDelayMs 0.
    this.#streamEndAt ??= this.#settledAt
  }

  /**
   * With submitAt 100, first chunk 350, stream end 900 and settling at 920, ttftMs is 250,
   * streamDurationMs 550, renderDelayMs 20 and totalClientDurationMs 820.
   */
  read(text: string, reasoning: string) {
    const { submitAt } = this
    const [conversationIdAt, firstChunkAt] = [this.#conversationIdAt, this.#firstChunkAt]
    const [streamEndAt, renderCompleteAt] = [this.#streamEndAt, this.#settledAt]
    const accumulatedTextBytes = bytesOf(text)
    return {
      submitAt,
      conversationIdAt,
      firstChunkAt,
      streamEndAt,
      renderCompleteAt,
      internalLatencyMs: between(submitAt, conversationIdAt),
      ttftMs: between(submitAt, firstChunkAt),
      streamDurationMs: between(firstChunkAt, streamEndAt),
      renderDelayMs: between(streamEndAt, renderCompleteAt),
      totalClientDurationMs: between(submitAt, renderCompleteAt),
      totalEvents: this.#totalEvents,
      ...this.#counts,
      accumulatedTextBytes,
      totalPayloadBytes: accumulatedTextBytes + bytesOf(reasoning),
    }
  }
}
