/*
 * Defines the errors for reads of kinds and the wrapper that words them. readOrWord catches what a
 * read throws, wraps it in a KindRenderReadError that keeps the cause, and lets the caller turn
 * that into the error for its own purpose.
 */
import {
  ACCESS_REFUSED_CODE,
  isAccessRefusalError,
  kindReadErrorCode,
  kindReadErrorMessage,
} from '@quendal/rich-content/kinds/data'

/**
 * Each kind is named once: ['a', 'a', 'b'] gives "a", "b".
 */
const quoted = (kinds: readonly string[]) => [...new Set(kinds)].map((kind) => `"${kind}"`).join(', ')

/** A read of kinds failed. */
export class KindTablesError extends Error {
  override readonly name: string = 'KindTablesError'
  /** The failure's own words. */
  readonly reason: string

  /**
   * Without a separate reason the message serves as both.
   */
  constructor(message: string, reason = message) {
    super(message)
    this.reason = reason
  }
}

/** A read of the components of kinds failed. */
export class KindComponentTablesError extends KindTablesError {
  override readonly name = 'KindComponentTablesError'
  readonly code: string | null
  readonly refused: boolean

  constructor(message: string, code: string | null = null, reason = message) {
    super(message, reason)
    this.code = code
    // A failure may come without a code, so the words are examined too. The message built by "for"
    // ends with the reason, so a refusal is still found behind the prefix.
    this.refused = code === ACCESS_REFUSED_CODE || isAccessRefusalError(message)
  }

  static for(kinds: readonly string[], code: string | null, reason: string): KindComponentTablesError {
    return new KindComponentTablesError(`Failed to fetch kind_component for ${quoted(kinds)}: ${reason}`, code, reason)
  }
}

/** One read for several purposes failed. Each of them words it for itself. */
export class KindRenderReadError extends Error {
  override readonly name = 'KindRenderReadError'
  readonly reason: string
  readonly code: string | null

  constructor(failure: unknown) {
    const reason = kindReadErrorMessage(failure)
    super(reason, { cause: failure })
    this.reason = reason
    this.code = kindReadErrorCode(failure) ?? null
  }

  forSchemas(kinds: readonly string[]): KindTablesError {
    return new KindTablesError(`Failed to fetch kinds ${quoted(kinds)}: ${this.reason}`, this.reason)
  }

  forPresentations(kinds: readonly string[]): KindTablesError {
    return new KindTablesError(`Failed to read the presentation of kinds ${quoted(kinds)}: ${this.reason}`, this.reason)
  }
}

/** Runs the read, and words what it throws. */
export async function readOrWord<Value>(
  read: () => Promise<Value>,
  worded: (failure: KindRenderReadError) => Error,
): Promise<Value> {
  try {
    // The await matters: a promise returned as it is would reject outside this try and stay
    // unworded.
    return await read()
  } catch (failure) {
    throw worded(new KindRenderReadError(failure))
  }
}
