import { isOffline } from '../../failures/net-errors/offline'
import { fieldOf, textFieldOf } from '../../values/unknown-value'

/** How the engines say that an `import()` failed. */
export const DYNAMIC_IMPORT_FAILURE =
  /Failed to fetch dynamically imported module|error loading dynamically imported module|Importing a module script failed/i

export const CHUNK_FAILURE_PATTERNS: readonly RegExp[] = [
  /ChunkLoadError/i,
  /Loading( CSS)? chunk [\w-]+ failed/i,
  /Failed to load chunk/i,
  DYNAMIC_IMPORT_FAILURE,
  /Unable to preload CSS for/i,
  /Server Action "[\da-fA-F]+" was not found on the server/,
]

/** Set to true on an error that the network caused, as against a file that is missing. */
export const OFFLINE_MARK = Symbol.for('orvek.chunk-load.offline')

export const readsAsChunkFailure = (text: string) => CHUNK_FAILURE_PATTERNS.some((pattern) => pattern.test(text))

export function isChunkLoadError(error: unknown): error is object {
  return (
    fieldOf(error, 'name') === 'ChunkLoadError' ||
    (fieldOf(error, 'phase') === 'loading' && textFieldOf(error, 'moduleId') !== '') ||
    readsAsChunkFailure(textFieldOf(error, 'message'))
  )
}

/** A chunk that did not arrive, or arrived cut off: a syntax error that no running code has thrown. */
export function isChunkLoadFailure(error: unknown): boolean {
  if (isChunkLoadError(error)) return true
  if (fieldOf(error, 'name') !== 'SyntaxError') return false
  const firstLine = `SyntaxError: ${textFieldOf(error, 'message')}`
  const stack = textFieldOf(error, 'stack')
  return (stack.startsWith(firstLine) ? stack.slice(firstLine.length) : stack).trim() === ''
}

export function isOfflineChunkFailure(error: unknown): boolean {
  return isChunkLoadError(error) && (isOffline() || Reflect.get(error, OFFLINE_MARK) === true)
}

export function markOffline(error: object): void {
  // Not an assignment, which would throw for a frozen error.
  Reflect.set(error, OFFLINE_MARK, true)
}

/** The file that the error's message names. WebKit's message names none. */
export function chunkFileOf(error: unknown): string | undefined {
  return /(?:https?:\/\/|\/)[^\s'"()]+\.(?:m?js|css)\b/.exec(textFieldOf(error, 'message'))?.[0]
}

export function chunkSourceOf(error: unknown): string {
  return chunkFileOf(error) ?? (textFieldOf(error, 'message') || 'ChunkLoadError')
}
