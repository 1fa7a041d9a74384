// The errors that a framed page tells of itself. Their texts are a stranger's, and may end up in a report.
import { isRecord } from '@quendal/kit/unknown-value'
import { findTokenPath } from './find-secrets'

const KINDS = ['error', 'rejection', 'console'] as const

export interface PageError {
  readonly kind: (typeof KINDS)[number]
  readonly message: string
  /** The script and line, or empty. */
  readonly where: string
  readonly count: number
}

const LONGEST_MESSAGE = 400
const LONGEST_WHERE = 120
/** No more characters of a text than this are looked at. */
const LONGEST_READ = 20_000

const ADDRESSES = /(?<!\S)(?:https?|blob|data|file):\S*/gi

/** The text on one line and without addresses, which may hold names and keys. */
export function cleanPageText(text: string, most: number): string {
  const clean = text.slice(0, LONGEST_READ).replace(ADDRESSES, '').replace(/\s+/g, ' ').trim()
  return clean.length > most ? `${clean.slice(0, most - 1)}…` : clean
}

export function readPageError(value: unknown): PageError | undefined {
  if (!isRecord(value) || typeof value.message !== 'string') return undefined
  const kind = KINDS.find((one) => one === value.kind)
  const message = cleanPageText(value.message, LONGEST_MESSAGE)
  if (!kind || !message || findTokenPath(value) !== undefined) return undefined
  const { where, count } = value
  return {
    kind,
    message,
    where: typeof where === 'string' ? cleanPageText(where, LONGEST_WHERE) : '',
    count: typeof count === 'number' && Number.isFinite(count) && count >= 1 ? Math.trunc(count) : 1,
  }
}

const MOST_ERRORS = 20

/** Joins what a page tells several times of one error. */
export class PageErrorLog {
  readonly #errors = new Map<string, PageError>()

  /** Answers the error as it is known now; nothing once the page has told too many different ones. */
  add(error: PageError): { readonly error: PageError; readonly isNew: boolean } | undefined {
    const key = JSON.stringify([error.kind, error.message])
    const known = this.#errors.get(key)
    if (!known && this.#errors.size >= MOST_ERRORS) return undefined
    const merged = known
      ? { ...known, where: known.where || error.where, count: Math.max(known.count, error.count) }
      : error
    this.#errors.set(key, merged)
    return { error: merged, isNew: !known }
  }
}
