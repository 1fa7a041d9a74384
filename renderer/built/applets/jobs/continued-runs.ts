// A run whose question was answered goes on under another id, which only whoever has answered gets to know.
import { pageWindow } from '@quendal/kit/page-window'
import { parseJson } from '@quendal/kit/parse-json'
import { notesIn, RunNotes } from './run-notes'

const KEY = 'quendal.applets.continued-runs'

/** Told when another window has answered the run's question, which would else stand here for good. */
export function onContinuedElsewhere(requestId: string, listener: () => void): () => void {
  const window = pageWindow()
  function hear(event: Event): void {
    const { key, oldValue, newValue } = event as StorageEvent
    if (key !== KEY) return
    const [before, now] = [oldValue, newValue].map((text) => notesIn(parseJson(text ?? '')).get(requestId))
    if (now !== undefined && now !== before) listener()
  }
  window?.addEventListener('storage', hear)
  return () => window?.removeEventListener('storage', hear)
}

/** Without them, a reload and the other windows would ask the question again. */
export const continuedRuns = () => new RunNotes(KEY)
