import type { AppletChannel } from '@quendal/applets/contract'
import type { ScopeSpec } from '@quendal/code-runtime/scope/prepare'
import { createContext, type ReactNode, useContext } from 'react'
import type { AppletHost } from '../applets/host/page-hosts'
import { AppletMount } from '../applets/mount/applet-mount'
import type { AppletMountOptions } from '../applets/mount/mount-options'

const HostContext = createContext<AppletChannel | null>(null)

/** Tells the parts that the page draws inside an applet which applet they are in. */
export const AppletHostScope = HostContext.Provider

export const useAppletHost = () => useContext(HostContext)

export interface AppletChannels {
  /** The channel of an applet, made when it is first asked for. */
  appletChannel(appletId: string): Promise<AppletChannel>
  renderApplet(channel: AppletChannel): ReactNode
  close(): void
}

/** Applets get the documented modules and no values of the page. */
const SCOPE: ScopeSpec = {}

export function createAppletChannels(
  makeHost: (appletId: string) => Promise<AppletHost>,
  mountOptions: AppletMountOptions,
): AppletChannels {
  const made = new Map<string, Promise<AppletHost>>()
  let isClosed = false

  async function make(appletId: string): Promise<AppletHost> {
    const host = await makeHost(appletId)
    if (isClosed) host.dispose()
    return host
  }
  return {
    appletChannel(appletId) {
      const host = made.get(appletId) ?? make(appletId)
      made.set(appletId, host)
      // The next one who asks tries again.
      host.catch(() => made.delete(appletId))
      return host
    },
    renderApplet: (channel) => (
      <AppletHostScope value={channel}>
        <AppletMount channel={channel} scope={SCOPE} options={mountOptions} />
      </AppletHostScope>
    ),
    close() {
      isClosed = true
      // A host that could not be made has nothing to end.
      for (const host of made.values()) host.then((one) => one.dispose()).catch(() => {})
    },
  }
}
