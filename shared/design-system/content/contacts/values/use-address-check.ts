import type { PeekSectionBlock } from '@quendal/design-system/peek/blocks/block'
import type { PeekTone } from '@quendal/design-system/peek/pieces/tones'
import { CircleCheckGlyph } from '@quendal/icons/glyphs'
import { messageOf } from '@quendal/kit/message-of'
import { ownValue } from '@quendal/kit/own-value'
import { useState } from 'react'
import { type AddressCheck, useContactValuesHost } from '../host'

interface AskedCheck {
  readonly address: string
  readonly result?: AddressCheck
  readonly failure?: string
}

const ANSWERS: Readonly<Record<string, { text: string; tone: PeekTone }>> = {
  verified: { text: 'Verified address', tone: 'success' },
  partial: { text: 'Partly matched', tone: 'warning' },
}
const NOT_FOUND = { text: 'No match found', tone: 'danger' } as const

function checkSection({ result, failure }: AskedCheck): PeekSectionBlock {
  const section = 'Validation'
  if (result) {
    const answer = ownValue(ANSWERS, result.status) ?? NOT_FOUND
    const row = { ...answer, detail: result.formatted }
    return { section, glyph: CircleCheckGlyph, tone: answer.tone, rows: [row] }
  }
  if (failure === undefined) return { section, rows: [{ text: 'Checking…' }] }
  const row = { text: "Couldn't reach the address check", tone: 'danger', detail: failure } as const
  return { section, tone: 'danger', rows: [row] }
}

/** The host's check of one address, which the person starts. An answer counts only for the press that asked for it. */
export function useAddressCheck(address: string) {
  const { validateAddress } = useContactValuesHost()
  const [asked, setAsked] = useState<AskedCheck>()
  if (asked && asked.address !== address) setAsked(undefined)

  function start() {
    const press: AskedCheck = { address }
    const settle = (outcome: Partial<AskedCheck>) =>
      setAsked((latest) => (latest === press ? { ...press, ...outcome } : latest))
    setAsked(press)
    Promise.try(() => validateAddress?.(address)).then(
      (result) => settle(result ? { result } : { failure: 'No answer' }),
      (thrown: unknown) => settle({ failure: messageOf(thrown) }),
    )
  }
  return {
    start: validateAddress && address ? start : undefined,
    running: asked !== undefined && !asked.result && asked.failure === undefined,
    result: asked?.result,
    section: asked && checkSection(asked),
  }
}
