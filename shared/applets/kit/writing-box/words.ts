// What people have written and not sent yet, kept through reloads and closed windows.
import { KeptWords } from '@quendal/agents-ui/kept-words/kept-words'
import { lockedWindows } from '@quendal/agents-ui/kept-words/open-windows'
import { globalSlot } from '@quendal/kit/global-slot'
import { pageStorage } from '@quendal/kit/page-storage'
import { sharedContext } from '@quendal/kit/shared-context'
import { stableJson } from '@quendal/kit/stable-json'
import { useContext, useEffect, useMemo, useState } from 'react'
import type { AppletRoute, AppletViewer } from '../../contract'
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

/** The id of this window, which counts as open until the page is gone. So other windows leave its messages alone. */
const thisWindow = () =>
  globalSlot('quendal.applets.words-window', () => {
    const id = crypto.randomUUID()
    lockedWindows.enter(id, id, { words() {}, chat() {} }, new AbortController().signal)
    return id
  })

/** The kept words of one box. Nothing outside of an applet, for a box without a name, and while it is not known whose it is. */
export function useKeptWords(box: string | undefined, conversation?: string): KeptWords | undefined {
  const { channel, attached } = useFrame()
  const around = useContext(WordsPlace)
  const place = conversation ?? around
  const route = useRoute()
  const [viewer, setViewer] = useState<AppletViewer>()
  useEffect(() => {
    if (!attached) return
    channel.viewer().then(
      (read) => {
        forgetWordsOfOthers(read)
        setViewer(read)
      },
      // The failure is reported when the applet asks for something.
      () => {},
    )
  }, [channel, attached])
  const name = box && viewer && route && wordsName({ viewer, appletId: channel.appletId, route, place, box })
  return useMemo(() => (name ? new KeptWords(pageStorage('localStorage'), name, thisWindow()) : undefined), [name])
}

/** When a window was closed while it was sending messages, puts them back into the field, unless they have arrived. */
export async function returnLostMessages(
  words: KeptWords,
  hasArrived: (id: string) => Promise<boolean>,
): Promise<void> {
  for (const { id, place, window } of words.messages) {
    if (place !== 'underway' || (await lockedWindows.isOpen(window))) continue
    if (await hasArrived(id)) words.arrived(id)
    else words.giveBack(id)
  }
}
