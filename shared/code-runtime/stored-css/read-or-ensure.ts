import { globalSlot } from '@quendal/kit/global-slot'
import { messageOf } from '@quendal/kit/message-of'
import { contentKeyOf, type StoredCode } from './content-key'

/** A kept style sheet; how it enters the document is its reader's business. */
export interface StoredCssRow {
  /** The classes that it covers. */
  readonly classes: readonly string[]
}

export interface StoredCssSource<Row extends StoredCssRow = StoredCssRow> {
  read(key: string): Promise<Row | null | undefined>
  /** Has the sheet compiled and kept now. */
  ensure(code: StoredCode): Promise<Row | null | undefined>
  /** Told when something failed and no sheet could be had. */
  onMiss?(key: string, error: Error): void
}

const answers = () =>
  globalSlot<Map<string, Promise<StoredCssRow | null>>>('quendal.code-runtime.stored-css', () => new Map())

/** The kept sheet of this code, looked up once in a page. It never fails: without a sheet the answer is null. */
export async function readOrEnsureStoredCss<Row extends StoredCssRow>(
  code: StoredCode,
  source: StoredCssSource<Row>,
): Promise<Row | null> {
  const key = await contentKeyOf(code).catch((failure) => source.onMiss?.('', asError(failure)))
  if (!key) return null
  const answer = answers().get(key) ?? lookUp(key, code, source)
  answers().set(key, answer)
  return answer as Promise<Row | null>
}

async function lookUp(key: string, code: StoredCode, source: StoredCssSource): Promise<StoredCssRow | null> {
  const read = await tried(() => source.read(key))
  if (read.row) return read.row
  const ensured = await tried(() => source.ensure(code))
  if (ensured.row) return ensured.row
  const error = joinedError(read.error, ensured.error)
  if (error) source.onMiss?.(key, error)
  return null
}

interface Tried {
  readonly row?: StoredCssRow | null
  readonly error?: Error
}

async function tried(ask: () => Promise<StoredCssRow | null | undefined>): Promise<Tried> {
  try {
    return { row: await ask() }
  } catch (failure) {
    return { error: asError(failure) }
  }
}

function joinedError(read: Error | undefined, ensure: Error | undefined): Error | undefined {
  return read && ensure ? new Error(`read: ${read.message}; ensure: ${ensure.message}`) : (ensure ?? read)
}

export const asError = (failure: unknown): Error => (failure instanceof Error ? failure : new Error(messageOf(failure)))
