// Many sources that each watch one value (one parent row, say) share a few channels.

import { tellEach } from '@quendal/kit/listeners'
import { textFieldOf, textOf } from '@quendal/kit/unknown-value'
import type { QueryClient } from '@tanstack/react-query'
import { batchTimer } from '../live/batch-timer'
import { getOrMake } from '../remember'
import { QUERY_LOG, stateOf } from './cache'
import type { LiveEvent, LiveGroup } from './source'

const REGROUP_MS = 40

type Handler = (event: LiveEvent) => void

interface GroupChannel {
  values: readonly string[]
  close?: () => void
}

class Group {
  readonly members = new Map<string, Set<Handler>>()
  /** The values whose channel could not open. They are tried again when somebody joins for them anew. */
  readonly refused = new Set<string>()
  readonly regroup = batchTimer(() => this.#regroupChannels(), REGROUP_MS, REGROUP_MS)
  readonly #channels = new Set<GroupChannel>()

  constructor(private readonly spec: LiveGroup) {}

  close(): void {
    this.regroup.cancel()
    for (const channel of this.#channels) channel.close?.()
  }

  /** Values stay on their channel, so that one source's coming or going disturbs few others. */
  #regroupChannels(): void {
    const room = Math.max(1, this.spec.perChannel)
    const plan = new Map(
      [...this.#channels].map((channel) => [channel, channel.values.filter((value) => this.members.has(value))]),
    )
    const placed = new Set([...plan.values()].flat())
    for (const value of [...this.members.keys()].sort()) {
      if (placed.has(value) || this.refused.has(value)) continue
      const withRoom = [...plan.values()].find((values) => values.length < room)
      if (withRoom) withRoom.push(value)
      else plan.set({ values: [] }, [value])
    }
    for (const [channel, values] of plan) {
      if (JSON.stringify(values.sort()) !== JSON.stringify(channel.values)) this.#reopen(channel, values)
    }
  }

  /** The new channel opens before the old one closes, so that nothing is missed between them. */
  #reopen(channel: GroupChannel, values: readonly string[]): void {
    const closeBefore = channel.close
    channel.values = values
    channel.close = values.length > 0 ? this.#open(values) : undefined
    if (channel.close) this.#channels.add(channel)
    else this.#channels.delete(channel)
    closeBefore?.()
  }

  #open(values: readonly string[]): (() => void) | undefined {
    try {
      return this.spec.open(values, (changed) => this.#notify(changed ?? values))
    } catch (error) {
      for (const value of values) this.refused.add(value)
      const message = `A live channel could not open for ${values.length} value(s); they are not watched: ${textFieldOf(error, 'message') || textOf(error)}`
      if (this.spec.onError) this.spec.onError(message, error)
      else console.error(`${QUERY_LOG} ${message}`, error)
      return undefined
    }
  }

  #notify(values: readonly string[]): void {
    const handlers = new Set(values.flatMap((value) => [...(this.members.get(value) ?? [])]))
    tellEach(handlers, `${QUERY_LOG} a reader of a live group threw`, (handler) => handler({ ids: null }))
  }
}

/** Returns the function that leaves the group. */
export function joinLiveGroup(client: QueryClient, spec: LiveGroup, handler: Handler): () => void {
  const groups = stateOf(client, 'live-groups', () => new Map<string, Group>())
  const key = JSON.stringify(spec.key)
  const group = getOrMake(groups, key, () => new Group(spec))
  if (!group.members.has(spec.value)) group.regroup.poke()
  const handlers = getOrMake(group.members, spec.value, () => new Set<Handler>()).add(handler)
  return () => {
    if (!handlers.delete(handler) || handlers.size > 0) return
    group.members.delete(spec.value)
    group.refused.delete(spec.value)
    if (group.members.size > 0) return group.regroup.poke()
    groups.delete(key)
    group.close()
  }
}
