import type { StoredFiles, TransformAnswer } from './code-graph'

/** The failure of files that lack their entry; nothing when the entry is among them. */
export function missingEntry(files: StoredFiles, entry: string): TransformAnswer | undefined {
  if (Object.hasOwn(files, entry)) return undefined
  const message = `The entry file "${entry}" is not one of this component's files.`
  return { ok: false, error: { code: 'entry_missing', message, retryable: false } }
}
