import type { Pointer } from '../pointer'

export interface EntryApp {
  readonly key: string
  readonly pointer: Pointer
  readonly name: string
  /** What menus say of it below its name, or when it is pointed at. */
  readonly comment?: string
  /** A PNG on Linux, an `.ico` on Windows. */
  readonly iconFile?: string | null
}
