import type { PeekBlock } from '@quendal/design-system/peek/blocks/block'
import { MessageSquareGlyph, PhoneGlyph, TriangleAlertGlyph } from '@quendal/icons/glyphs'
import { copyWithNotice } from '@quendal/kit/clipboard'
import { opensFromHere } from '@quendal/kit/outbound'
import { ContactValueFrame, type ContactValueLook } from '../frame/contact-value-frame'
import { type ParsedPhone, parsePhone, smsHref, telHref } from '../phone'
import { stateCallout } from '../state'

export interface PhoneValueProps extends ContactValueLook {
  phone: string
  defaultCallingCode?: string
}

/** American numbers are found by how Americans write them. */
const searchedAs = ({ e164, display }: ParsedPhone): string =>
  e164?.startsWith('+1') ? e164.replace(/^\+1(\d{3})(\d{3})/, '$1-$2-') : display

function phoneFacts({ e164, region, extension }: ParsedPhone): PeekBlock[] {
  const facts = { 'E.164': e164, Region: region, Extension: extension }
  return Object.entries(facts).flatMap(([property, value]) => (value ? [{ property, value }] : []))
}

export function PhoneValue({ phone, defaultCallingCode, owner, state = 'ok', ...look }: PhoneValueProps) {
  const parsed = parsePhone(phone, defaultCallingCode)
  const { e164, raw, display, region } = parsed
  const isOk = state === 'ok'
  const [call, text] = isOk ? [telHref(parsed), smsHref(parsed)] : []
  const mainAction = call
    ? opensFromHere(call)
      ? { label: 'Call', onSelect: () => location.assign(call) }
      : { label: 'Copy', onSelect: () => copyWithNotice(e164 ?? raw) }
    : undefined
  return (
    <ContactValueFrame
      {...look}
      kind="phone number"
      state={state}
      glyph={<PhoneGlyph />}
      text={display}
      copyText={e164 ?? raw}
      query={searchedAs(parsed)}
      record={() => ({
        kind: 'Phone number',
        id: e164 ?? raw,
        title: display,
        subtitle: owner,
        glyph: PhoneGlyph,
        callout: stateCallout(state),
        body: [
          ...(isOk && !parsed.valid
            ? [{ fact: 'Not a complete phone number', glyph: TriangleAlertGlyph, muted: true }]
            : []),
          ...phoneFacts(parsed),
        ],
        actions: text && opensFromHere(text) ? [{ text: 'Send a text', glyph: MessageSquareGlyph, href: text }] : [],
        primary: mainAction,
        copyData: { phone: e164 ?? raw, display, ...(region && { region }), ...(owner && { owner }) },
      })}
    />
  )
}
