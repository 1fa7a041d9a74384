import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { isRecord, textFieldOf, textOf } from '@quendal/kit/unknown-value'
import { type FrontMatterFormat, splitFrontMatter } from './split-front-matter'

/** They throw what they can't read. */
export type FrontMatterReaders = Readonly<Record<FrontMatterFormat, (text: string) => unknown>>

interface FrontMatterRead {
  readonly properties: Readonly<Record<string, unknown>>
  readonly format?: FrontMatterFormat
  /** The block as it is written. */
  readonly raw?: string
  /** Why there are no properties, though there is a block. */
  readonly error?: string
  /** The readers are on their way. */
  readonly pending?: true
}

const NO_PROPERTIES = Object.freeze({})

let readers: FrontMatterReaders | undefined
let loading: Promise<FrontMatterReaders> | undefined
let loadError: unknown

/** One load for all who ask while it runs. After a failure the next call loads again. */
export function loadFrontMatterReaders(): Promise<FrontMatterReaders> {
  loading ??= loadWithRecovery(() => import('./readers')).then(
    (module) => {
      loadError = undefined
      readers = module.default
      return readers
    },
    (error: unknown) => {
      loading = undefined
      loadError = error ?? new Error('The reader did not load.')
      throw error
    },
  )
  return loading
}

const firstLineOf = (error: unknown) => (textFieldOf(error, 'message') || textOf(error)).split('\n', 1)[0] ?? ''

/** What the block on top of the text says. While the readers load it is pending, and this starts their load. */
export function readFrontMatter(text: string): FrontMatterRead {
  const block = splitFrontMatter(text)
  if (!block) return { properties: NO_PROPERTIES }
  const { format, raw, inner } = block
  const unread = { properties: NO_PROPERTIES, format, raw }
  const failed = (error: unknown) => ({
    ...unread,
    error: `The ${format.toUpperCase()} front matter could not be read: ${firstLineOf(error)}`,
  })

  if (!readers) {
    const failure = loadError
    loadError = undefined
    // Told once, so that the next read tries again.
    if (failure !== undefined) return failed(failure)
    loadFrontMatterReaders().catch(() => {})
    return { ...unread, pending: true }
  }
  try {
    const value = readers[format](inner)
    if (value === null || value === undefined) return unread
    if (isRecord(value)) return { ...unread, properties: value }
    return {
      ...unread,
      error: `The ${format.toUpperCase()} front matter is not a set of "key: value" properties.`,
    }
  } catch (error) {
    return failed(error)
  }
}
