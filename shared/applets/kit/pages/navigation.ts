// Where in the applet the person is, and how they get elsewhere.
import { globalSlot } from '@quendal/kit/global-slot'
import { pageWindow } from '@quendal/kit/page-window'
import { stableJson } from '@quendal/kit/stable-json'
import { useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import { type AppletChannel, type AppletRoute, toAppletError } from '../../contract'
import { mountedFrames } from '../frame/applet-frame'
import { useFrame } from '../frame/context'
import { frameKey } from '../frame/keys'

const routeKey = (channel: AppletChannel) => [...frameKey(channel), 'nav']

/** Where in each applet the person was when they last pressed something; undefined where none of its parts had asked. */
const lastPressedAt = globalSlot('quendal.applets.last-pressed-at', () => {
  const routes = new WeakMap<AppletChannel, AppletRoute | undefined>()
  const note = () => {
    for (const { channel, queryClient } of mountedFrames()) {
      routes.set(channel, queryClient.getQueryData(routeKey(channel)))
    }
  }
  for (const type of ['pointerdown', 'keydown']) pageWindow()?.addEventListener(type, note, { capture: true })
  return routes
})

/** Whether the person may have chosen there what they see, such as a record, so that the route alone doesn't tell it. */
export function hasPressedAt(channel: AppletChannel, route: AppletRoute | undefined): boolean {
  const last = lastPressedAt.get(channel)
  return lastPressedAt.has(channel) && (!last || stableJson(last) === stableJson(route))
}

/** Undefined until the page around has told it. */
export function useRoute(): AppletRoute | undefined {
  const { channel, hub, queryClient } = useFrame()
  const query = {
    queryKey: routeKey(channel),
    queryFn: () => channel.nav.current(),
    staleTime: Number.POSITIVE_INFINITY,
    // Not kept: when the applet is drawn again, the person may be elsewhere.
    gcTime: 0,
    retry: false,
  }
  const { data } = useQuery(query, queryClient)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the channel tells which query it is.
  useEffect(() => {
    const show = (route: AppletRoute) => queryClient.setQueryData(query.queryKey, route)
    const stream = hub.subscribe('nav', show)
    // The person may have gone on before the stream was there.
    void stream.ready.then(() => queryClient.refetchQueries({ queryKey: query.queryKey }))
    return stream.unsubscribe
  }, [channel, hub, queryClient])
  return data
}

export async function goTo(channel: AppletChannel, path: string): Promise<void> {
  try {
    await channel.nav.go(path)
  } catch (thrown) {
    channel.reportError({ ...toAppletError(thrown), where: 'navigate' })
  }
}

/** Leads to a path of the applet, such as "/orders". Works anywhere in its code, also outside of what it draws. */
export async function navigate(path: string): Promise<void> {
  // All applets of a page share its navigation.
  const [frame] = mountedFrames()
  if (frame) await goTo(frame.channel, path)
  else console.error(`[applets] navigate("${path}") was called while no applet is drawn`)
}
