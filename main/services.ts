import type { WindowLayer } from '@quendal/window-layer/port'
import type { PlatformAddresses } from './addresses'
import type { Brand } from './brand'
import type { BuiltForm } from './built'
import type { Changes } from './changes'
import type { BuiltChats } from './chat'
import type { RecordError } from './errors'
import type { AppFaces, DrawnPictures, FaceFiles } from './faces'
import type { InstalledApps } from './installed-apps'
import type { MacLaunchers } from './launchers'
import type { LookTimes } from './look-times'
import type { RunState } from './run-state'
import type { ShellFiles } from './shell-files'
import type { QuickSignIn } from './sign-in'
import type { AppEntries } from './system-entries'

/** The services that know no window of their own. Each class picks those that it needs, in a host record of its own. */
export interface Services {
  readonly layer: WindowLayer
  /** Null in a general build: the one with an account, a strip and launchers. */
  readonly brand: Brand | null
  readonly addresses: PlatformAddresses
  readonly files: ShellFiles
  readonly lookTimes: LookTimes
  readonly state: RunState
  /** Told of each change that the menus, the strips or the home have to follow. */
  readonly changes: Changes
  readonly record: RecordError
  readonly installed: InstalledApps
  readonly signIn: QuickSignIn
  readonly faces: AppFaces
  readonly faceFiles: FaceFiles
  readonly drawnPictures: DrawnPictures
  readonly endFaceDrawings: () => void
  readonly entries: AppEntries
  /** Only on macOS. */
  readonly launchers: MacLaunchers | null
  readonly builtChats: BuiltChats
  readonly builtForm: BuiltForm
}
