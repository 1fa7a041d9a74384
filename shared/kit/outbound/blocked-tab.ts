import { globalSlot } from '../global-slot'

export type BlockedTabAnswer = (address: string) => void

export const blockedTabSlot = () =>
  globalSlot<{ answer: BlockedTabAnswer | null }>('quendal.kit.outbound-blocked-tab', () => ({ answer: null }))

/**
 * Each page of the application calls this when it starts. There every new window is refused, because the desktop
 * process opens the address itself; without this, every link that worked would say "New tab blocked".
 */
export function newTabsOpenOutside(): void {
  blockedTabSlot().answer = () => {}
}
