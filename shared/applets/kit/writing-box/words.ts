// What people have written and not sent yet, kept through reloads and closed windows.
import { KeptWords } from '@quendal/agents-ui/kept-words/kept-words'
import { pageStorage } from '@quendal/kit/page-storage'
import { pageWindow } from '@quendal/kit/page-window'
import { sharedContext } from '@quendal/kit/shared-context'
import { stableJson } from '@quendal/kit/stable-json'
import { fieldOf } from '@quendal/kit/unknown-value'
import { useContext, useEffect, useMemo, useState } from 'react'
import type { AppletRoute, AppletViewer } from '../../contract'
import { thisWindow } from '../../jobs/this-window'
import { useFrame } from '../frame/context'
import { useRoute } from '../pages/navigation'

const PREFIX = 'quendal.applets.words'

/** The conversation or the run that the boxes below belong to. The same box in another one starts empty. */
export const WordsPlace = sharedContext('quendal.applets.words-place', '')

const nameOf = (parts: readonly string[]) => [PREFIX, ...parts.map(encodeURIComponent)].join('/')

const personOf = ({ userId }: AppletViewer) => userId ?? 'visitor'

export interface WrittenIn {
  readonly viewer: AppletViewer
  readonly appletId: string
  readonly route: AppletRoute
  /** The conversation. */
  readonly place: string
  readonly box: string
}

/** Whatever tells two boxes apart is in the name, or a text would turn up in the next record, or before the next person. */
export const wordsName = ({ viewer, appletId, route, place, box }: WrittenIn): string =>
  nameOf([
    personOf(viewer),
    viewer.activeOrganizationId ?? '',
    appletId,
    stableJson([route.path, route.params]),
    place,
    box,
  ])

/** Nothing is left of who has signed out. */
export function forgetWordsOfOthers(viewer: AppletViewer, storage = pageStorage('localStorage')): void {
  const own = `${nameOf([personOf(viewer)])}/`
  for (const name of Object.keys(storage ?? {})) {
    if (name.startsWith(`${PREFIX}/`) && !name.startsWith(own)) storage?.removeItem(name)
  }
}

/** Has the listener look at the words again when another window has changed them. */
export function watchWords({ name }: KeptWords, listener: () => void): () => void {
  const page = pageWindow()
  const hear = (event: Event) => {
    if (fieldOf(event, 'key') === name) listener()
  }
  page?.addEventListener('storage', hear)
  return () => page?.removeEventListener('storage', hear)
}

/**
 * The kept words of one box. Null where none are kept: outside of an applet, and for a box without a name. Undefined while
 * it is not known whose they are.
 */
export function useKeptWords(box: string | undefined, conversation?: string): KeptWords | null | undefined {
  const { channel, attached } = useFrame()
  const around = useContext(WordsPlace)
  const place = conversation ?? around
  const route = useRoute()
  const [viewer, setViewer] = useState<AppletViewer | null>()
  useEffect(() => {
    if (!attached) return
    channel.viewer().then(
      (read) => {
        forgetWordsOfOthers(read)
        setViewer(read)
      },
      // The failure is reported when the applet asks for something.
      () => setViewer(null),
    )
  }, [channel, attached])
  const name = box && viewer && route && wordsName({ viewer, appletId: channel.appletId, route, place, box })
  const words = useMemo(
    () => (name ? new KeptWords(pageStorage('localStorage'), name, thisWindow()) : undefined),
    [name],
  )
  return words ?? (box && attached && viewer !== null ? undefined : null)
}
