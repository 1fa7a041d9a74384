import type { Pointer } from '../pointer'

export interface EntryApp {
  readonly key: string
  readonly pointer: Pointer
  readonly name: string
  /** A PNG on Linux, an `.ico` on Windows. */
  readonly iconFile?: string | null
}
