import type { ListBox, StripRow, StripState } from '@quendal/bridges/contract'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import type { AccountSwitch, PersonList } from '../account'
import { handleAsks } from '../channels'
import { fieldsOf } from '../outside-values'
import { appKey, type Pointer, quickPointer } from '../pointer'
import type { Services } from '../services'
import { stripAddress } from '../strip'
import type { AppWindows, FirstScreenWindow } from '../windows'
import type { Opener } from './opener'

const FACE_SIZE = 40

export interface StripChannelsHost extends Pick<Services, 'layer' | 'installed' | 'faces'> {
  readonly windows: AppWindows
  readonly firstScreen: FirstScreenWindow
  readonly accountSwitch: AccountSwitch
  readonly personList: PersonList
  readonly opener: Opener
}

export function handleStripAsks(host: StripChannelsHost): void {
  const { layer, windows, firstScreen, opener } = host
  const closeList = (current: string) => windows.setStripOpen(current, false)
  handleAsks(
    layer.channels,
    { group: 'strip', senderOf: (page) => windows.stripKeyOf(page) },
    {
      'strip:state': (current) => stripState(host, current),
      'strip:choose'(current, key) {
        if (typeof key !== 'string') return
        closeList(current)
        const pointer = key === current ? undefined : pointerOfRow(host, key)
        if (pointer) opener.open(pointer, { inPlaceOf: current })
      },
      'strip:open': (current, open, box) => windows.setStripOpen(current, open === true, listBoxFrom(box)),
      'strip:home'(current) {
        closeList(current)
        firstScreen.show('welcome')
      },
      'strip:reload': (current) => windows.loading.reloadPage(current),
      'strip:add'(current) {
        closeList(current)
        firstScreen.show('add')
      },
    },
  )
}

function listBoxFrom(sent: unknown): ListBox | undefined {
  const { width, height } = fieldsOf(sent)
  return isFiniteNumber(width) && isFiniteNumber(height) ? { width, height } : undefined
}

function pointerOfRow({ installed, accountSwitch, personList }: StripChannelsHost, key: string): Pointer | undefined {
  const entry = accountSwitch.isHeld(key) ? undefined : installed.get(key)
  const listed = personList.yourApp(key)
  return entry?.pointer ?? (listed && quickPointer(listed.id))
}

/** The person's list in its order, then the installed apps that it lacks. */
async function stripState(host: StripChannelsHost, current: string): Promise<StripState> {
  const { faces, windows, accountSwitch, personList } = host
  await personList.read()
  const listed = await Promise.all(
    personList.yourApps().map(async (app) => {
      const { id, name, company } = app
      return { key: appKey(id), name, company, icon: await faces.face(app, FACE_SIZE) }
    }),
  )
  const unlisted = accountSwitch
    .openable()
    .filter(({ key }) => !listed.some((row) => row.key === key))
    .map((entry) => {
      const { key, answer } = entry
      const name = windows.shownName(entry)
      const icon = faces.faceFromFile({ name, kind: answer?.kind }, entry.icon, FACE_SIZE)
      return { key, name, company: answer?.companyHost ?? stripAddress(entry), icon }
    })
  const apps = [...listed, ...unlisted].map((row): StripRow => ({ ...row, current: row.key === current }))
  return { apps, updated: windows.isUpdated(current) }
}
