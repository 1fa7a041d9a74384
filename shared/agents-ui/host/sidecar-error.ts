export interface SidecarErrorFacts {
  /** The failure that it came from. */
  readonly raw: unknown
  readonly retryable?: boolean
  readonly signedOut?: boolean
}

/** A note, comment or link could not be read or written. Its message is a sentence for the person. */
export class SidecarError extends Error {
  override readonly name = 'SidecarError'
  readonly raw: unknown
  readonly retryable: boolean
  readonly signedOut: boolean

  constructor(message: string, { raw, retryable = true, signedOut = false }: SidecarErrorFacts) {
    super(message)
    this.raw = raw
    this.retryable = retryable
    this.signedOut = signedOut
  }
}
