import { globalSlot } from '../../values/global-slot'

export type BlockedTabAnswer = (address: string) => void

interface NewTabs {
  answer: BlockedTabAnswer | null
  /** The desktop process opens what leads out of the page. */
  openOutside?: boolean
}

export const blockedTabSlot = () => globalSlot<NewTabs>('quendal.kit.outbound-blocked-tab', () => ({ answer: null }))

/**
 * Each page of the application calls this when it starts. There every new window is refused, because the desktop
 * process opens the address itself; without this, every link that worked would say "New tab blocked".
 */
export function newTabsOpenOutside(): void {
  Object.assign(blockedTabSlot(), { answer: () => {}, openOutside: true } satisfies NewTabs)
}

/** Whether anything takes the address: the desktop process hands only web and mail addresses to the system. */
export const opensFromHere = (address: string): boolean =>
  !blockedTabSlot().openOutside || /^(https?|mailto):/i.test(address)
