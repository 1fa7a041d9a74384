import type { DesktopWindow } from '@quendal/window-layer/port'
import type { Opened } from '../answers'
import type { Services } from '../services'

export interface AppWindowsHost extends Omit<Services, 'faces' | 'endFaceDrawings' | 'entries' | 'launchers'> {
  /** Follows up an answer read at an opening: picture, face, system entry. No page waits for it. */
  readonly onOpened: (key: string, opened: Opened, window: DesktopWindow | null) => Promise<void>
  /** An answer has arrived, or an app was found missing. */
  readonly onAnswer: () => void
  /** A window that was offline has reached its server again. */
  readonly onBackOnline: () => void
  /** The account and the apps were signed out, as far as that could be done. */
  readonly onSignedOut: () => void
  readonly startAccountSignIn: (provider: string) => void
}
