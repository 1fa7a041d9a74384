import { useMemo, useState } from 'react'
import { useIslandWebHost } from '../../host/contexts/islands'
import type { BlockSaveTargets } from './app-record'
import { bindHostHook } from './bind'
import { nothing } from './fallbacks'

const PHONE_NUMBER = /(?:\+?\d[ ().-]?){7}/
const NAME_END = /[^\s<>()]/
const DOMAIN = /^[^\s<>()]+\.[a-z]{2}/i

/** Whether the text holds a mail address or a telephone number. */
export function canSaveAsContact(text: string): boolean {
  if (PHONE_NUMBER.test(text)) return true
  // One pattern for the whole address would read on to the text's end from every letter.
  const parts = text.split('@')
  return parts.some((domain, index) => NAME_END.test(parts[index - 1]?.at(-1) ?? '') && DOMAIN.test(domain))
}

const NOT_SAVED = 'structured blocks cannot be saved as notes or contacts'

export const useBlockMakeReal = bindHostHook('useBlockMakeReal', nothing, NOT_SAVED)
/** Inside an island the web application around it saves the block, so nobody is warned that the host can't. */
const useBlockMakeRealQuietly = bindHostHook('useBlockMakeReal', nothing, NOT_SAVED, () => true)

/** Where a block's text can be saved; nothing when it can't. */
export function useBlockSaveTargets(): BlockSaveTargets | undefined {
  const webHost = useIslandWebHost()
  const [useOfHost] = useState(() => (webHost ? useBlockMakeRealQuietly : useBlockMakeReal))
  const ofHost = useOfHost()
  const ofWebHost = useMemo(
    () =>
      webHost && {
        saveToNotes: (title: string, text: string) => webHost.saveToNotes(title, text),
        saveAsContact: (text: string) => webHost.saveAsContact(text),
        canSaveAsContact,
      },
    [webHost],
  )
  return ofWebHost ?? ofHost ?? undefined
}
