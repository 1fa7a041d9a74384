import type { AppletChannel, AppletRecord } from '@quendal/applets/contract'
import type { ScopeSpec } from '@quendal/code-runtime/scope/prepare'
import type { AppletMountOptions } from './mount-options'

/** An applet on its way onto the page. */
export interface MountedApplet {
  readonly channel: AppletChannel
  readonly record: AppletRecord
  /** It is of an organization that the viewer belongs to. */
  readonly isOwn: boolean
  /** Names it in reports. */
  readonly where: string
  /** The modules and values that the page gives to stored code. */
  readonly scope: ScopeSpec
  readonly options: AppletMountOptions
}
