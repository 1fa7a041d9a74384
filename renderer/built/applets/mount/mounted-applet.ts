import type { AppletChannel, AppletRecord, Trust } from '@quendal/applets/contract'
import type { ScopeSpec } from '@quendal/code-runtime/scope/prepare'
import type { AppletMountOptions } from './mount-options'

/** An applet on its way onto the page. */
export interface MountedApplet {
  readonly channel: AppletChannel
  readonly record: AppletRecord
  /** What it may do to its viewer. */
  readonly trust: Trust
  /** Names it in reports. */
  readonly where: string
  /** The modules and values that the page gives to stored code. */
  readonly scope: ScopeSpec
  readonly options: AppletMountOptions
}
