// What went wrong in a framed page, as its person sees it above the page.
import { createStore } from '@quendal/kit/listeners'
import { stableJson } from '@quendal/kit/stable-json'
import { fieldOf } from '@quendal/kit/unknown-value'
import type { PageCallAnswer } from '../bridge/messages'
import type { PageError } from '../bridge/page-errors'
import type { CallFailure, FailureExtras } from '../bridge/page-port'
import { readUpdate } from '../calls/update-arguments'

export interface Fault {
  readonly key: string
  /** For engineers, and for people where there is no sentence. */
  readonly message: string
  readonly count: number
  /** A refusal is no fault of the page's, and neither is a network that is gone. */
  readonly source: 'page' | 'call' | 'refusal'
  readonly sentence?: string
  /** What somebody else has changed meanwhile. */
  readonly fields?: readonly string[]
  readonly retry?: () => Promise<PageCallAnswer>
  /** What the latest call that it is about was given. */
  readonly args?: unknown
  /** What those calls were for. */
  readonly calls: readonly string[]
}

export interface AppletFaults {
  fromPage(error: PageError): void
  fromCall(method: string, failure: CallFailure, extras?: FailureExtras): void
  /** Takes back what was said of the same call before. */
  callSucceeded(method: string, args: unknown): void
  drop(key: string): void
  clear(): void
  subscribe(listener: () => void): () => void
  snapshot(): readonly Fault[]
}

const MOST_FAULTS = 20
/** A page may have changed a whole list, as somebody else has. */
const MOST_TO_RETRY = 500
const WITHOUT_NETWORK = ['unreachable', 'timed_out']
const NONE: readonly Fault[] = []

const extrasOf = ({ fields = [], retry }: Pick<Fault, 'fields' | 'retry'>) => ({
  ...(fields.length > 0 && { fields }),
  ...(retry && { retry }),
})

/** Equal for calls that are for the same: an update is for fields of a row, whatever it writes there. */
function callText(method: string, args: unknown): string {
  const read = method === 'update' && Array.isArray(args) ? readUpdate(args) : undefined
  if (!read || !('update' in read)) return stableJson([method, args])
  const { id, patch } = read.update
  return stableJson([method, fieldOf(args, '0'), id, Object.keys(patch).toSorted()])
}

export function createAppletFaults(): AppletFaults {
  const { get, set, subscribe } = createStore(NONE, '[applets] a listener of a page’s faults threw')

  function add(fault: Fault, countAfter: (known: number) => number): void {
    const faults = get()
    const known = faults.find(({ key }) => key === fault.key)
    if (!known) {
      if (faults.length < (fault.retry ? MOST_TO_RETRY : MOST_FAULTS)) set([...faults, fault])
      return
    }
    const count = countAfter(known.count)
    if (count === known.count) return
    const changed = { ...known, count, args: fault.args, calls: [...known.calls, ...fault.calls], ...extrasOf(fault) }
    set(faults.map((one) => (one === known ? changed : one)))
  }

  return {
    fromPage({ kind, message, where, count }) {
      // Much is written to the console that harms nobody.
      if (kind === 'console') return
      const key = JSON.stringify([kind, message])
      const place = where ? ` (${where})` : ''
      add({ key, message: message + place, count, source: 'page', calls: [] }, (known) => Math.max(known, count))
    },
    fromCall(method, { code, message, refused, args }, extras = {}) {
      const call = callText(method, args)
      const fault: Fault = {
        // What can be tried again stands for itself, or only the last of several would be.
        key: JSON.stringify(['call', method, code, message, extras.retry && call]),
        message: `orvek.${method}: ${message}`,
        count: 1,
        source: refused || WITHOUT_NETWORK.includes(code) ? 'refusal' : 'call',
        sentence: message,
        args,
        calls: [call],
        ...extrasOf(extras),
      }
      add(fault, (known) => known + 1)
    },
    callSucceeded(method, args) {
      const faults = get()
      if (faults.length === 0) return
      const call = callText(method, args)
      if (!faults.some(({ calls }) => calls.includes(call))) return
      const left = faults.flatMap((fault) => {
        const calls = fault.calls.filter((one) => one !== call)
        return calls.length > 0 || fault.calls.length === 0 ? { ...fault, calls } : []
      })
      set(left)
    },
    drop(key) {
      const rest = get().filter((fault) => fault.key !== key)
      if (rest.length < get().length) set(rest)
    },
    clear: () => set(NONE),
    subscribe,
    snapshot: get,
  }
}
