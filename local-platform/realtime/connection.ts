import type { Frame } from './frames'

/** What the database sends with `realtime.send`. */
export interface Broadcast {
  readonly topic: string
  readonly event: string
  readonly payload: unknown
}

interface ConnectionHost {
  send(frame: Frame): void
  /** Why the holder of this token may not listen to the topic; nothing when they may. */
  refusalOf(topic: string, token: string | undefined): Promise<string | undefined>
}

/** Clients put this before every topic. */
const PREFIX = 'realtime:'

function tokenIn(payload: unknown): string | undefined {
  const token: unknown = Object(payload).access_token
  return typeof token === 'string' ? token : undefined
}

/** The channels of one socket. */
export class Connection {
  readonly #channels = new Map<string, { readonly join_ref: unknown; token: string | undefined }>()
  #turn = Promise.resolve()

  constructor(private readonly host: ConnectionHost) {}

  receive(frame: Frame): void {
    this.#inTurn(async () => {
      const { join_ref, topic, event, payload } = frame
      const reply = (status: 'ok' | 'error', response = {}) =>
        this.host.send({ ...frame, event: 'phx_reply', payload: { status, response } })
      const channel = this.#channels.get(topic)
      if (event === 'heartbeat') return reply('ok')
      if (event === 'phx_join') {
        const reason = await this.host.refusalOf(topic.slice(PREFIX.length), tokenIn(payload))
        if (reason) return reply('error', { reason })
        this.#channels.set(topic, { join_ref, token: tokenIn(payload) })
        return reply('ok', { postgres_changes: [] })
      }
      if (event === 'phx_leave') {
        if (channel?.join_ref === join_ref) this.#channels.delete(topic)
        return reply('ok')
      }
      if (event !== 'access_token' || !channel) return reply('error', { reason: 'unmatched topic or event' })
      channel.token = tokenIn(payload)
    })
  }

  /** The right is checked again for every message: a token may have expired, or a membership ended, since the join. */
  deliver({ topic: name, event, payload }: Broadcast): void {
    this.#inTurn(async () => {
      const topic = PREFIX + name
      const channel = this.#channels.get(topic)
      if (!channel) return
      const send = (event: string, payload: object) =>
        this.host.send({ join_ref: channel.join_ref, ref: null, topic, event, payload })
      const message = await this.host.refusalOf(name, channel.token)
      if (!message) return send('broadcast', { type: 'broadcast', event, payload })
      this.#channels.delete(topic)
      send('system', { extension: 'system', status: 'error', channel: name, message })
      send('phx_close', {})
    })
  }

  /** Checks take time, and neither a leave may overtake its join nor a message the one before it. */
  #inTurn(step: () => Promise<void>): void {
    this.#turn = this.#turn.then(step).catch((error) => console.error('A realtime message failed:', error))
  }
}
