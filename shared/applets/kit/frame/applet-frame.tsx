import { onPersonChange } from '@quendal/auth/custody/person-change'
import { RegionSkeleton } from '@quendal/design-system/empty-state/region-skeleton'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { globalSlot } from '@quendal/kit/global-slot'
import { DataPortProvider } from '@quendal/records/data-port'
import { type QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { type ReactNode, useContext, useEffect, useMemo, useState, useSyncExternalStore } from 'react'
import {
  type AppletChannel,
  type FrameOptions,
  type InheritedFrameOptions,
  type PageActionRequest,
  toAppletError,
} from '../../contract'
import { type AppletFrameContext, FrameContext, type FrameCore, frameCoreFor } from './context'
import { runPageAction } from './page-actions'
import { readRecord } from './queries'

interface AppletFrameProps extends FrameOptions {
  readonly host: AppletChannel
  /** Keeps what the applet reads. Without one, the surrounding frame's does. */
  readonly queryClient?: QueryClient
  readonly children?: ReactNode
}

const INHERITED: Record<keyof InheritedFrameOptions, true> = {
  jobRuns: true,
  kept: true,
  confirmSpend: true,
  viewerPays: true,
  renderKind: true,
  renderRun: true,
  loadRuns: true,
  openRun: true,
  renderWritingBox: true,
  renderDataPage: true,
  renderSpacePage: true,
  renderRecord: true,
  hrefFor: true,
  announceRefusal: true,
}

function frameOptionsOf(given: FrameOptions, parent: AppletFrameContext | null): FrameOptions {
  const { sendLead, leadMissing, renderApplet, pageComponent } = given
  const names = Object.keys(INHERITED) as (keyof InheritedFrameOptions)[]
  const inherited = Object.fromEntries(names.map((name) => [name, given[name] ?? parent?.[name]]))
  return { ...inherited, sendLead, leadMissing, renderApplet, pageComponent }
}

/** The same record as long as its members are: the page makes a new one at every draw. */
function useSameMembers<Members extends object>(members: Members): Members {
  const [held, setHeld] = useState(members)
  const isSame = Object.entries(members).every(([name, value]) => Object.is(value, Reflect.get(held, name)))
  if (!isSame) setHeld(members)
  return isSame ? held : members
}

export const mountedFrames = () => globalSlot('quendal.applets.frames', () => new Set<FrameCore>())

/** Mounts the applet's surface under that of the frame around. Returns what unmounts it, at any time. */
function mountSurface({ channel, queryClient }: FrameCore, parent: FrameCore | null): () => void {
  const report = (thrown: unknown, where: string) => channel.reportError({ ...toAppletError(thrown), where })
  const unmount = (mountId: string) =>
    channel.surface.unmount(mountId).catch((thrown) => report(thrown, 'surface.unmount'))
  let mountId: string | undefined
  let isGone = false

  async function mount(): Promise<void> {
    const [record, around] = await Promise.all([readRecord({ channel, queryClient }), parent && readRecord(parent)])
    if (isGone) return
    const mounted = await channel.surface.mount(record.surfaceName, around?.surfaceName)
    if (!mounted.ok) report(mounted.error, 'surface.mount')
    else if (isGone) await unmount(mounted.data.mountId)
    else mountId = mounted.data.mountId
  }
  mount().catch((thrown) => report(thrown, 'AppletFrame mount'))
  return () => {
    isGone = true
    if (mountId !== undefined) void unmount(mountId)
  }
}

/**
 * Counts how often somebody else has taken the place of the applet's viewer. A visitor who signs in stays the same person,
 * and keeps what they have entered.
 */
function useNewViewers(channel: AppletChannel): number {
  const [count, setCount] = useState(0)
  useEffect(() => {
    let viewerId: string | null = null
    channel.viewer().then(
      ({ userId }) => {
        viewerId ??= userId
      },
      // The failure is reported when the applet asks for something.
      () => {},
    )
    return onPersonChange((userId) => {
      if (viewerId !== null && viewerId !== userId) {
        for (const frame of mountedFrames()) if (frame.channel === channel) frame.runs.stop()
        setCount((before) => before + 1)
      }
      viewerId = userId
    })
  }, [channel])
  return count
}

/** Ties an applet's channel to all parts of the kit that are drawn in it. */
export function AppletFrame(props: AppletFrameProps) {
  // A new key draws everything anew when the viewer changes, since typed texts and runs belong to the former one.
  return <ViewersFrame key={useNewViewers(props.host)} {...props} />
}

function ViewersFrame({ host, queryClient, children, ...given }: AppletFrameProps) {
  const parent = useContext(FrameContext)
  const cache = queryClient ?? parent?.queryClient
  const core = useMemo(() => frameCoreFor(host, cache), [host, cache])
  const options = useSameMembers(frameOptionsOf(given, parent))
  const frame = useMemo((): AppletFrameContext => ({ ...core, ...options, parent }), [core, options, parent])
  const latestFrame = useLatestRef(frame)

  useEffect(() => {
    const frames = mountedFrames()
    frames.add(core)
    const unmountSurface = mountSurface(core, latestFrame.current.parent)
    const stopActions = core.hub.on('actions', (request: PageActionRequest) => {
      void runPageAction(latestFrame.current, request)
    })
    return () => {
      stopActions()
      unmountSurface()
      frames.delete(core)
      for (const tell of core.whenGone) tell()
    }
  }, [core, latestFrame])

  const { firstAnswer, dataScope } = core
  const isClosed = useSyncExternalStore(firstAnswer.subscribe, firstAnswer.closed)
  const body = (
    <FrameContext value={frame}>
      <DataPortProvider {...dataScope}>
        {isClosed && (
          <div
            data-applet-first-answer=""
            aria-busy="true"
            className="p-4 transition-opacity delay-300 starting:opacity-0"
          >
            <RegionSkeleton shape="cards" count={3} />
          </div>
        )}
        <div data-applet-body="" style={{ display: isClosed ? 'none' : 'contents' }}>
          {children}
        </div>
      </DataPortProvider>
    </FrameContext>
  )
  if (core.queryClient === parent?.queryClient) return body
  return <QueryClientProvider client={core.queryClient}>{body}</QueryClientProvider>
}
