import type { App } from './app'
import type { Channels } from './channels'
import type { Clock } from './clock'
import type { Displays } from './geometry'
import type { Menus } from './menu'
import type { OwnFiles } from './own-files'
import type { DrawOffScreen, Pictures } from './pictures'
import type { Profile } from './profile'
import type { Cipher, Clipboard, Dialogs, Notifications, Shortcuts } from './system'
import type { UpdateEngine } from './updates'
import type { Windows } from './window'

/** Everything that shows or belongs to the system. A service is given the members that it needs, not the whole. */
export interface WindowLayer {
  readonly app: App
  readonly clock: Clock
  readonly displays: Displays
  readonly windows: Windows
  /** The profile of that name; the default profile without one. */
  readonly profile: (name?: string) => Profile
  readonly channels: Channels
  readonly ownFiles: OwnFiles
  readonly menus: Menus
  readonly dialogs: Dialogs
  readonly clipboard: Clipboard
  readonly notifications: Notifications
  readonly pictures: Pictures
  readonly drawOffScreen: DrawOffScreen
  readonly cipher: Cipher
  readonly updates: UpdateEngine
  /** Null outside Windows. */
  readonly shortcuts: Shortcuts | null
  /** The process's one HTTP client, without cookies. It knows `*.localhost` and the local platform's certificate. */
  readonly fetch: typeof fetch
}
