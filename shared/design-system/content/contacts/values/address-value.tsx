import { MapPinGlyph } from '@quendal/icons/glyphs'
import { openWindow } from '@quendal/kit/outbound'
import { addressLines, mapsHref } from '../addresses'
import { ContactValueFrame, type ContactValueLook } from '../frame/contact-value-frame'
import { stateCallout } from '../state'
import { useAddressCheck } from './use-address-check'

export interface AddressValueProps extends ContactValueLook {
  address: string | readonly (string | null | undefined)[]
  /** Shows each line on its own. */
  multiline?: boolean
}

export function AddressValue({ address, owner, state = 'ok', multiline = false, ...look }: AddressValueProps) {
  const lines = addressLines(address)
  const joined = lines.join(', ')
  const [firstLine = joined, ...otherLines] = lines
  const hasMore = otherLines.length > 0
  const isOk = state === 'ok'
  const check = useAddressCheck(joined)
  const validate = isOk && !check.result ? check.start : undefined

  function primary() {
    if (validate) return { label: check.running ? 'Checking…' : 'Validate', onSelect: validate }
    if (!isOk || !joined) return undefined
    const open = () => void openWindow(mapsHref(check.result?.formatted || joined))
    return { label: 'Open in maps', onSelect: open }
  }
  return (
    <ContactValueFrame
      {...look}
      kind="address"
      state={state}
      glyph={<MapPinGlyph />}
      text={multiline ? lines.join('\n') : joined}
      copyText={lines.join('\n')}
      wrap={multiline}
      query={joined}
      record={() => ({
        kind: 'Address',
        id: joined,
        title: firstLine,
        subtitle: hasMore ? otherLines.join(', ') : owner,
        glyph: MapPinGlyph,
        callout: stateCallout(state),
        body: [
          ...(hasMore && owner ? [{ property: 'For', value: owner }] : []),
          ...(isOk && check.section ? [check.section] : []),
        ],
        actions: validate ? [{ text: 'Open in maps', glyph: MapPinGlyph, href: mapsHref(joined) }] : [],
        primary: primary(),
        copyData: { address: joined, ...(owner && { owner }), ...(check.result && { validation: check.result }) },
      })}
    />
  )
}
