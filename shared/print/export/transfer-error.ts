const MARK = Symbol.for('quendal.brivel.operate.transfer-error')

/** Why content can't leave the page. The path is a JSON pointer to the place that stands in the way. */
export class TransferError extends Error {
  readonly [MARK] = true

  constructor(
    readonly code: string,
    message: string,
    readonly path?: string,
  ) {
    super(message)
    this.name = 'TransferError'
  }

  /** By its mark, since a page may hold this module more than once. */
  static override [Symbol.hasInstance](value: unknown): boolean {
    return typeof value === 'object' && value !== null && MARK in value
  }
}
