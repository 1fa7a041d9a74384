/** A value in a box, because JSON has no `undefined`. */
export interface Boxed {
  readonly value?: unknown
}

/** From a page's bridge to the desktop process. Without `ask` no answer is wanted. */
export interface FromBridge {
  readonly channel: string
  readonly args: readonly Boxed[]
  readonly ask?: string
}

export type ToBridge =
  ({ readonly channel: string } & Boxed) | ({ readonly answers: string; readonly error?: string } & Boxed)
