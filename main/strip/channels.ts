import type { FirstScreenMode, ListBox, StripRow, StripState } from '@quendal/bridges/contract'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import type { Page } from '@quendal/window-layer/port'
import type { ListedApp, PersonList } from '../app-list'
import { handleAsks } from '../channels'
import type { InstalledEntry } from '../installed-apps'
import { fieldsOf } from '../outside-values'
import { parseAddress } from '../places'
import { appKey, type Pointer, quickPointer } from '../pointer'
import type { Services } from '../services'

const FACE_PX = 40

/** What a strip can ask for. `current` is the key of the app in whose window it stands. */
export interface StripChannelsHost extends Pick<Services, 'layer' | 'installed' | 'faces'> {
  readonly personList: PersonList
  /** The installed apps that may open now. */
  readonly openable: () => readonly InstalledEntry[]
  /** The app in whose window the strip stands; null for any other page. */
  readonly currentOf: (page: Page) => string | null
  /** Whether a newer version of the current app's page has arrived. */
  readonly isUpdated: (current: string) => boolean
  readonly setOpen: (current: string, open: boolean, box?: ListBox) => void
  readonly openInPlace: (current: string, chosen: Pointer) => void
  readonly reload: (current: string) => void
  readonly showHome: (mode: FirstScreenMode) => void
}

export function handleStripAsks(host: StripChannelsHost): void {
  const closeList = (current: string) => host.setOpen(current, false)

  handleAsks(
    host.layer.channels,
    { group: 'strip', senderOf: host.currentOf },
    {
      'strip:state': (current) => stripState(host, current),
      'strip:choose'(current, key) {
        if (typeof key !== 'string') return
        closeList(current)
        const chosen = key === current ? undefined : pointerOfRow(host, key)
        if (chosen) host.openInPlace(current, chosen)
      },
      'strip:open': (current, open, box) => host.setOpen(current, open === true, listBoxFrom(box)),
      'strip:home'(current) {
        closeList(current)
        host.showHome('welcome')
      },
      'strip:reload': (current) => host.reload(current),
      'strip:add'(current) {
        closeList(current)
        host.showHome('add')
      },
    },
  )
}

function listBoxFrom(sent: unknown): ListBox | undefined {
  const { width, height } = fieldsOf(sent)
  return isFiniteNumber(width) && isFiniteNumber(height) ? { width, height } : undefined
}

function pointerOfRow({ openable, personList }: StripChannelsHost, key: string): Pointer | undefined {
  const listed = personList.yourApp(key)
  return openable().find((app) => app.key === key)?.pointer ?? (listed && quickPointer(listed.id))
}

async function stripState(host: StripChannelsHost, current: string): Promise<StripState> {
  await host.personList.read()
  return { apps: await rowsFor(host, current), updated: host.isUpdated(current) }
}

/** The person's list in its order, then the installed apps that it lacks. */
async function rowsFor(host: StripChannelsHost, current: string): Promise<StripRow[]> {
  const { faces, installed, personList, openable } = host
  const yours = personList.yourApps()
  const listed = await Promise.all(
    yours.map(async (app: ListedApp) => {
      const { id, name, company } = app
      return { key: appKey(id), name, company, icon: await faces.face(app, FACE_PX) }
    }),
  )
  const unlisted = openable()
    .filter(({ key }) => !listed.some((row) => row.key === key))
    .map((app) => {
      const { key, answer } = app
      const name = installed.shownName(app)
      const icon = faces.faceFromFile({ name, kind: answer?.kind }, app.icon, FACE_PX)
      return { key, name, company: answer?.companyHost ?? stripAddress(app), icon }
    })
  return [...listed, ...unlisted].map((row) => ({ ...row, current: row.key === current }))
}

/** The second line of a row whose company is not known. */
function stripAddress({ pointer, answer }: InstalledEntry): string {
  return parseAddress((pointer?.kind === 'site' ? pointer.origin : answer?.start) ?? '')?.host ?? ''
}
