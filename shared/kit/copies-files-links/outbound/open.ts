import { type OpenedWindow, pageWindow } from '../../pages/page-window'
import { type BlockedTabAnswer, blockedTabSlot } from './blocked-tab'
import { withOldFlag } from './old-flag'
import { withReferral } from './referral'
import { isScriptAddress } from './script-address'

type Address = string | URL | null | undefined

/** Opens the address by the outbound rules. Answers the window, or null. */
export function openWindow(address: Address, target = '_blank', features?: string): OpenedWindow | null {
  const page = pageWindow()
  const given = String(address ?? '')
  if (!page || refusesScript(given)) return null

  const final = withReferral(withOldFlag(given, page.location))
  if (target !== '_blank' || !onlyCutsOpener(features)) return page.open(final, target, features)

  // With those features the browser always answers null, and a blocked tab could not be told from an opened one.
  const opened = page.open(final, target)
  if (opened) opened.opener = null
  else if (final) answerBlocked(final)
  return opened
}

/** Opens the address in a new tab that cannot reach this page, and tells the person when the browser blocks it. */
export function openOutbound(address: Address, onBlocked?: BlockedTabAnswer): OpenedWindow | null {
  const given = String(address ?? '')
  if (!pageWindow() || refusesScript(given)) return null

  const opened = openWindow(given)
  if (opened) opened.opener = null
  else answerBlocked(given, onBlocked)
  return opened
}

function refusesScript(address: string): boolean {
  const refused = isScriptAddress(address)
  if (refused) console.warn('[outbound] a script address was not opened')
  return refused
}

function onlyCutsOpener(features = ''): boolean {
  const words = features
    .toLowerCase()
    .split(/[\s,]+/)
    .filter(Boolean)
  return words.length > 0 && words.every((word) => word === 'noopener' || word === 'noreferrer')
}

function answerBlocked(address: string, onBlocked?: BlockedTabAnswer): void {
  const answer = onBlocked ?? blockedTabSlot().answer ?? offerAgain
  answer(address)
}

function offerAgain(address: string): void {
  import('../../notices/notify').then(
    ({ toast }) =>
      toast.message('New tab blocked', { action: { label: 'Open the page', onClick: () => openOutbound(address) } }),
    (error: unknown) => console.error('[outbound] the blocked-tab notice could not load', error),
  )
}
