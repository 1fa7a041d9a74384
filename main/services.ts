import type { WindowLayer } from '@quendal/window-layer/port'
import type { PlatformAddresses } from './addresses'
import type { AppFaces } from './app-icon'
import type { Brand } from './brand'
import type { BuiltForm } from './built'
import type { BuiltChats } from './chat'
import type { AppEntries } from './entries'
import type { RecordError } from './errors'
import type { FaceFiles } from './face-png'
import type { MacLaunchers } from './launchers'
import type { LookTimes } from './look-times'
import type { RunState } from './run-state'
import type { ShellFiles } from './shell-files'
import type { QuickSignIn } from './sign-in'
import type { InstalledApps } from './store'

/** The services that know no window of their own. A host record picks those that its owner needs. */
export interface Services {
  readonly layer: WindowLayer
  /** Null in a general build: the one with an account, a strip and launchers. */
  readonly brand: Brand | null
  readonly addresses: PlatformAddresses
  readonly files: ShellFiles
  readonly lookTimes: LookTimes
  readonly state: RunState
  readonly record: RecordError
  readonly installed: InstalledApps
  readonly signIn: QuickSignIn
  readonly faces: AppFaces
  readonly faceFiles: FaceFiles
  readonly endFaceDrawings: () => void
  readonly entries: AppEntries
  /** Only on macOS. */
  readonly launchers: MacLaunchers | null
  readonly builtChats: BuiltChats
  readonly builtForm: BuiltForm
}
