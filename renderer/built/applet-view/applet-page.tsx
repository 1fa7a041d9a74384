import type { AppletChannel } from '@quendal/applets/contract'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { useEffect, useState } from 'react'
import { BusyLine } from '../busy-line'
import type { AppletChannels } from './channels'

export interface BuiltAppletPageProps {
  /** Its slug or id. */
  applet: string
  findApplet(named: string): Promise<string | null>
  renderers: AppletChannels
}

type Shown = { readonly channel: AppletChannel } | { readonly failed: string }

async function open({ applet, findApplet, renderers }: BuiltAppletPageProps): Promise<Shown> {
  try {
    const id = await findApplet(applet)
    if (id === null) return { failed: 'This Applet is not available to you.' }
    return { channel: await renderers.appletChannel(id) }
  } catch (failure) {
    console.error(`[applet view] ${applet} could not be opened:`, failure)
    return { failed: textFieldOf(failure, 'message') || 'This Applet could not be opened.' }
  }
}

/** One applet, which fills the window. */
export function BuiltAppletPage({ applet, findApplet, renderers }: BuiltAppletPageProps) {
  const [shown, setShown] = useState<Shown | null>(null)
  useEffect(() => {
    let isWanted = true
    setShown(null)
    void open({ applet, findApplet, renderers }).then((next) => isWanted && setShown(next))
    return () => {
      isWanted = false
    }
  }, [applet, findApplet, renderers])

  if (!shown) return <BusyLine aria-busy="true" data-built-applet={applet} />
  if ('failed' in shown) {
    return (
      <p
        role="alert"
        data-built-applet-error={applet}
        className="wrap-anywhere mx-auto max-w-form text-balance p-8 text-center text-muted-foreground"
      >
        {shown.failed}
      </p>
    )
  }
  return (
    <div data-built-applet={applet} className="group flex min-h-0 flex-1 flex-col">
      {/* The applet is empty until its code is there. */}
      <div className="hidden group-has-[[data-applet-loading]]:block">
        <BusyLine aria-hidden="true" />
      </div>
      {renderers.renderApplet(shown.channel)}
    </div>
  )
}
