import { getOrMake } from '@quendal/data/remember'
import { stableJson } from '@quendal/kit/stable-json'
import type { QueryClient } from '@tanstack/react-query'
import { type AppletChannel, toAppletError } from '../../contract'
import type { FrameEventHub } from '../../jobs/event-hub'
import { frameKey } from '../frame/keys'
import { valueStreamOf } from './value-stream'

interface Frame {
  readonly channel: AppletChannel
  readonly hub: FrameEventHub
  readonly queryClient: QueryClient
}

/**
 * A named value that all parts and pages of a surface share. What is written here shows at once. The host reports every
 * change, also those of this page, and an older report doesn't undo a newer write.
 */
export class SurfaceValue {
  readonly queryKey: readonly unknown[]
  /** What this page has written and the host has not told yet, oldest first. */
  #pending: { readonly json: string }[] = []
  #readers = 0
  #stop: (() => void) | undefined

  constructor(
    readonly frame: Frame,
    readonly name: string,
  ) {
    this.queryKey = [...frameKey(frame.channel), 'value', name]
  }

  /** Follows the value until the returned function is called. */
  join(): () => void {
    this.#readers += 1
    this.#stop ??= this.frame.hub.on(valueStreamOf(this.name), (value: unknown) => this.#hear(value))
    return () => {
      this.#readers -= 1
      if (this.#readers > 0) return
      this.#stop?.()
      this.#stop = undefined
      this.#pending = []
    }
  }

  async read(): Promise<unknown> {
    const stored = (await this.frame.channel.surface.getValue(this.name)) ?? null
    return this.#pending.length > 0 ? this.frame.queryClient.getQueryData(this.queryKey) : stored
  }

  async set(value: unknown): Promise<void> {
    const { channel, queryClient } = this.frame
    const own = { json: stableJson(value ?? null) }
    this.#pending.push(own)
    queryClient.setQueryData(this.queryKey, value ?? null)
    try {
      await channel.surface.setValue(this.name, value)
      this.#settle(own)
    } catch (thrown) {
      this.#settle(own)
      // What was refused must not stay on the page.
      void queryClient.invalidateQueries({ queryKey: this.queryKey })
      channel.reportError({ ...toAppletError(thrown), where: `setValue(${this.name})` })
    }
  }

  #settle(own: { readonly json: string }): void {
    this.#pending = this.#pending.filter((write) => write !== own)
  }

  #hear(value: unknown): void {
    const json = stableJson(value ?? null)
    const told = this.#pending.findIndex((write) => write.json === json)
    this.#pending = this.#pending.slice(told + 1)
    if (this.#pending.length > 0) return
    this.frame.queryClient.setQueryData(this.queryKey, value ?? null)
  }
}

/** The one value of this name in the frame, whose parts share what they have written. */
export const surfaceValueOf = (
  frame: Frame & { readonly values: Map<string, SurfaceValue> },
  name: string,
): SurfaceValue => getOrMake(frame.values, name, () => new SurfaceValue(frame, name))
