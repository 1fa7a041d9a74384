// Every channel is declared once, so that two features never share a topic by accident and nobody writes one by hand.
import { globalSlot } from '@quendal/kit/global-slot'
import { ownValue } from '@quendal/kit/own-value'

export interface RealtimeChannelSpec {
  /** Lowercase words joined by hyphens. */
  readonly namespace: string
  /** What the channel carries, in one sentence. */
  readonly description: string
  /** The names of the values that finish the topic, in their order. */
  readonly parts: readonly string[]
  /** The head of a topic that another writer owns. It takes the place of prefix and namespace. */
  readonly foreignTopic?: string
}

export interface RealtimeChannel {
  readonly spec: RealtimeChannelSpec
  topic(values?: Readonly<Record<string, string | null | undefined>>): string
}

export class RealtimeNamespaceTakenError extends Error {
  override readonly name = 'RealtimeNamespaceTakenError'

  constructor(
    readonly namespace: string,
    readonly registered: RealtimeChannelSpec,
    readonly refused: RealtimeChannelSpec,
  ) {
    super(`Realtime channel namespace "${namespace}" is taken ("${registered.description}"). Choose another.`)
  }
}

const PREFIX = 'ov'
const NAMESPACE = /^[a-z][a-z0-9]*(-[a-z0-9]+)*$/

const registry = () => globalSlot('quendal.data.realtime-channels', () => new Map<string, RealtimeChannelSpec>())

/** In development a module may run again with a changed description. Tools run without the bundler's `env`. */
const isStrict = () => import.meta.env?.DEV !== true

const shapeOf = ({ parts, foreignTopic }: RealtimeChannelSpec) => JSON.stringify([parts, foreignTopic])

function register(spec: RealtimeChannelSpec): void {
  const { namespace, description } = spec
  const registered = registry().get(namespace)
  if (registered) {
    const isReworded = registered.description !== description
    if (shapeOf(registered) !== shapeOf(spec) || (isReworded && isStrict())) {
      throw new RealtimeNamespaceTakenError(namespace, registered, spec)
    }
    if (!isReworded) return
    console.warn(
      `[realtime] channel namespace "${namespace}" re-declared with a new description ("${registered.description}" -> "${description}"); keeping the new one. Expected after Fast Refresh or a package reinstall in development. If two features declare this name, give one of them a distinct namespace.`,
    )
  }
  registry().set(namespace, spec)
}

function topicOf(
  { namespace, parts, foreignTopic }: RealtimeChannelSpec,
  values: Parameters<RealtimeChannel['topic']>[0],
) {
  const segments = parts.map((part) => {
    const value = ownValue(values ?? {}, part)
    if (value) return encodeURIComponent(value)
    throw new Error(
      `Realtime channel "${namespace}" requires part "${part}". A missing part would produce a topic shared by every caller that also omitted it — everyone would receive everyone's events.`,
    )
  })
  return [foreignTopic ?? `${PREFIX}:${namespace}`, ...segments].join(':')
}

export function declareRealtimeChannel(spec: RealtimeChannelSpec): RealtimeChannel {
  const { namespace, description } = spec
  if (!NAMESPACE.test(namespace)) {
    throw new Error(
      `Invalid realtime channel namespace "${namespace}": use lowercase words joined by hyphens (e.g. "note-editors"). The topic string ends up in logs and the diagnostics surface, so it must stay readable.`,
    )
  }
  if (!description.trim()) {
    throw new Error(
      `Realtime channel namespace "${namespace}" needs a description — the diagnostics surface lists live channels by it, and an unnamed channel is an unfixable bug report.`,
    )
  }
  register(spec)
  return { spec, topic: (values) => topicOf(spec, values) }
}

export { declareRealtimeChannel as defineRealtimeChannel }
