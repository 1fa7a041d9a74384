import { createListeners } from '@quendal/kit/listeners'
import type { JsonExtraction } from '@quendal/rich-content/json-text/extract'
import type { RunView } from '../../run/handle'
import { isTerminalPhase } from '../../run/state'
import { IncrementalJsonExtractor } from './extractor'

/** The data that a run is writing. */
export interface LiveResult {
  readonly results: readonly JsonExtraction[]
  /** The first record, else the first value of any type, else null. */
  readonly value: unknown
  readonly revision: number
  readonly complete: boolean
  /** The run has ended, so nothing changes any more. */
  readonly settled: boolean
}

export interface LiveRun {
  getState(): Pick<RunView, 'phase' | 'text'>
  subscribe(listener: () => void): () => void
}

export interface LiveResultFollower {
  getState(): LiveResult
  subscribe(listener: () => void): () => void
  close(): void
}

function liveResultOf(extractor: IncrementalJsonExtractor, settled: boolean): LiveResult {
  const { results, revision, isAllComplete: complete } = extractor.getState()
  const first = results.find(({ type }) => type === 'object') ?? results[0]
  return {
    results,
    get value() {
      return first?.value ?? null
    },
    revision,
    complete,
    settled,
  }
}

/** Reads the JSON in a run's answer while that is written. */
export function followLiveResult(run: LiveRun): LiveResultFollower {
  const extractor = new IncrementalJsonExtractor()
  const { subscribe, tell } = createListeners('intelligence: a live result listener threw; the others were still told')
  let state = liveResultOf(extractor, false)
  let lastText: string | undefined

  function read() {
    if (state.settled) return
    const { phase, text } = run.getState()
    const settled = isTerminalPhase(phase)
    if (!settled && text === lastText) return
    lastText = text
    extractor.setFullText(text)
    if (settled) extractor.finalize()
    else if (extractor.getState().revision === state.revision) return
    state = liveResultOf(extractor, settled)
    tell()
  }

  const close = run.subscribe(read)
  read()
  return { getState: () => state, subscribe, close }
}
