// A kind's record can stand in a host of its own, marked in the page. What offers more for that record publishes its
// options here, and whoever shows them claims them, so that they show once.

import { createListeners } from '@quendal/kit/listeners'
import type { KindChatOption } from './controls'

type Release = () => void

/** How long the options count as shown for a frame that has arrived but hasn't claimed them. */
export const EXPECTATION_MS = 4000

const signatureOf = (options: readonly KindChatOption[]) =>
  JSON.stringify(options.map(({ key, label, disabled, reason }) => [key, label, disabled, reason]))

function once(release: Release): Release {
  let stands = true
  return () => {
    if (!stands) return
    stands = false
    release()
  }
}

export class RecordOptions {
  options: readonly KindChatOption[] = []
  readonly #sources = new Map<string, readonly KindChatOption[]>()
  readonly #listeners = createListeners('[rich-content] a listener of record options threw')
  #claims = 0
  #expectations = 0

  get isClaimed(): boolean {
    return this.#claims > 0 || this.#expectations > 0
  }

  readonly subscribe = this.#listeners.subscribe

  publish(source: string, options: readonly KindChatOption[]): Release {
    this.#sources.set(source, options)
    this.#gather()
    return once(() => {
      if (this.#sources.get(source) === options) this.#sources.delete(source)
      this.#gather()
    })
  }

  readonly claim = (): Release => {
    this.#change(() => this.#claims++)
    return once(() => this.#change(() => this.#claims--))
  }

  /** Says that a frame will claim them. */
  expect(expires: boolean): Release {
    this.#change(() => this.#expectations++)
    const end = once(() => this.#change(() => this.#expectations--))
    const timer = expires ? setTimeout(end, EXPECTATION_MS) : undefined
    return () => {
      clearTimeout(timer)
      end()
    }
  }

  #gather(): void {
    const options = [...this.#sources].flatMap(([source, own]) =>
      own.map((option) => ({
        ...option,
        key: `${source}:${option.key}`,
        // A source may have published another action since, which nobody is told of.
        run: () =>
          this.#sources
            .get(source)
            ?.find(({ key }) => key === option.key)
            ?.run(),
      })),
    )
    const isSame = signatureOf(options) === signatureOf(this.options)
    if (isSame) return
    this.options = options
    this.#listeners.tell()
  }

  #change(apply: () => void): void {
    const before = this.isClaimed
    apply()
    if (this.isClaimed !== before) this.#listeners.tell()
  }
}

const byHost = new WeakMap<Element, RecordOptions>()

/** Those of the record that the element stands in; nothing outside of any. */
export function recordOptionsAround(element: Element): RecordOptions | undefined {
  const host = element.closest('[data-kind-record-host]')
  if (!host) return undefined
  const options = byHost.get(host) ?? new RecordOptions()
  byHost.set(host, options)
  return options
}
