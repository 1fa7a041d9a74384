import type { DesktopWindow } from '@quendal/window-layer/port'

/** The first screen, as far as those need it who lead back to it. */
export interface Home {
  /** Null while it is closed. */
  readonly window: DesktopWindow | null
  show(): void
  /** Ends Add App, where there is a welcome. */
  backToWelcome(): void
}
