import type { AppletChannel } from '@quendal/applets/contract'
import { focusOnceThere } from '@quendal/applets/kit/arriving-focus'
import type { BuiltBridge } from '@quendal/bridges/contract'
import { companyAppBridge, type PageBridge } from '@quendal/data'
import { focusedElement } from '@quendal/design-system/focus/focus-moves'
import { peopleErrorSentence } from '@quendal/kit/error-sentences'
import { useEffect, useRef, useState } from 'react'
import { KitButton } from '../../pieces/button'
import { surfaceNameOf } from '../applets/host/record/from-row'
import { pageLiveValues } from '../applets/surfaces/live-values'
import { BusyLine } from '../busy-line'
import { OpenInBrowser } from '../open-in-browser'
import { pagePlace } from '../page-history'
import { useRetryWhenBack } from '../retry-when-back'
import type { AppletChannels } from './channels'
import { DraftError, StrangersAppletError } from './find-applet'

interface BuiltAppletPageProps {
  /** Its slug or id. */
  applet: string
  findApplet(named: string): Promise<string | null>
  renderers: AppletChannels
  /** Hears of each channel, and null when there is none. */
  onOpened?(channel: AppletChannel | null): void
}

interface Opened {
  readonly channel?: AppletChannel
  /** Why there is none. */
  readonly sentence?: string
  /** Nothing is known of the applet, so it may open later. */
  readonly mayOpenLater?: boolean
  /** It opens on the web site, where its address tells whose it is. */
  readonly isStrangers?: boolean
}

async function open({ applet, findApplet, renderers }: BuiltAppletPageProps): Promise<Opened> {
  try {
    const id = await findApplet(applet)
    if (id === null) return { sentence: 'This Applet is not available to you.' }
    return { channel: await renderers.appletChannel(id) }
  } catch (failure) {
    if (failure instanceof StrangersAppletError) {
      return { sentence: "This Applet can't open in this app.", isStrangers: true }
    }
    if (failure instanceof DraftError) {
      return { sentence: "This Applet isn't published yet. Until then, it opens in the quick version." }
    }
    console.error(`[applet view] ${applet} could not be opened:`, failure)
    const sentence = peopleErrorSentence(failure, null, { fallback: 'This Applet could not be opened.' })
    return { sentence, mayOpenLater: true }
  }
}

/** An app may have a quick version alone, though the platform names an applet for it. */
function OpenQuickVersion() {
  const [bridge] = useState(() => companyAppBridge<PageBridge & Partial<Pick<BuiltBridge, 'openQuick'>>>())
  // An application that is older than this page has none.
  return bridge?.openQuick && <KitButton onClick={() => bridge.openQuick?.()}>Open Quick Version</KitButton>
}

/** Of a chat or a form that is the whole applet. */
const FIRST_FIELD = '[data-applet-layout] :is(textarea, input):enabled'

/** One applet, which fills the window. */
export function BuiltAppletPage({ applet, findApplet, renderers, onOpened }: BuiltAppletPageProps) {
  const [last, setLast] = useState<{ readonly by: AppletChannels; readonly opened: Opened } | null>(null)
  // In another organization the page has other renderers, and what the former ones opened has ended.
  const opened = last?.by === renderers ? last.opened : null
  const [tries, setTries] = useState(0)
  useRetryWhenBack(() => setTries(tries + 1), opened?.mayOpenLater === true)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each try opens it anew.
  useEffect(() => {
    let isWanted = true
    void open({ applet, findApplet, renderers }).then((next) => {
      if (isWanted) setLast({ by: renderers, opened: next })
    })
    return () => {
      isWanted = false
    }
  }, [applet, findApplet, renderers, tries])
  const channel = opened?.channel
  useEffect(() => {
    if (opened) onOpened?.(opened.channel ?? null)
  }, [opened, onOpened])
  const page = useRef<HTMLDivElement>(null)
  // Whoever opens a chat or a form types into it at once.
  useEffect(() => {
    if (channel && page.current) return focusOnceThere(page.current, FIRST_FIELD, () => !focusedElement())
  }, [channel])
  // Tells the applet's actions what the page shows, since they may depend on it.
  useEffect(() => {
    if (!channel) return
    const surfaceName = surfaceNameOf(channel.appletId)
    return pageLiveValues.publish(() => ({ surfaceName, kind: 'applet', route: pagePlace() }))
  }, [channel])

  if (!opened) return <BusyLine aria-busy="true" data-built-applet={applet} />
  if (!channel) {
    return (
      <div className="mx-auto flex max-w-form flex-col items-center gap-4 p-8">
        <p
          role="alert"
          data-built-applet-error={applet}
          className="wrap-anywhere text-balance text-center text-muted-foreground"
        >
          {opened.sentence}
        </p>
        {opened.isStrangers ? <OpenInBrowser place={pagePlace()} /> : !opened.mayOpenLater && <OpenQuickVersion />}
      </div>
    )
  }
  return (
    <div ref={page} data-built-applet={applet} className="group/applet flex min-h-0 flex-1 flex-col">
      {/* The applet is empty until its code is there. */}
      <div className="hidden group-has-[[data-applet-loading]]/applet:block">
        <BusyLine aria-hidden="true" />
      </div>
      {renderers.renderApplet(channel)}
    </div>
  )
}
