import { announceChunkLoadRecovered, loadChunk, reportChunkLoadError } from '@quendal/kit/chunk-loading'
import { globalSlot } from '@quendal/kit/global-slot'
import { ensureInkRest } from '../air/ensure-ink-rest'

type SetNamespace = Readonly<Record<string, unknown>>

const SOURCE = 'icons'

/** Everything that the icon set exports. One load serves the page; a failed one is forgotten. */
export function loadSetNamespace(): Promise<SetNamespace> {
  const slot = globalSlot<{ promise?: Promise<SetNamespace> }>('quendal.icons.set-namespace', () => ({}))
  const failure = globalSlot('quendal.icons.set-namespace-failure-announced', () => ({ announced: false }))

  slot.promise ??= Promise.all([loadChunk(() => import('./whole-set')), ensureInkRest()]).then(
    ([module]) => {
      if (failure.announced) {
        failure.announced = false
        announceChunkLoadRecovered(SOURCE)
      }
      return module.default
    },
    (error: unknown) => {
      slot.promise = undefined
      failure.announced = true
      reportChunkLoadError(error, { source: SOURCE })
      throw error
    },
  )
  return slot.promise
}
