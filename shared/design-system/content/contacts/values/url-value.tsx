import { GlobeGlyph } from '@quendal/icons/glyphs'
import { openWindow } from '@quendal/kit/outbound'
import { parseUrl } from '../addresses'
import { ContactValueFrame, type ContactValueLook } from '../frame/contact-value-frame'
import { stateCallout } from '../state'

export interface UrlValueProps extends ContactValueLook {
  url: string
  /** The title of the page. */
  title?: string
  /** Whether a glyph stands before the address. */
  icon?: boolean
}

export function UrlValue({ url, title, icon = true, owner, state = 'ok', ...look }: UrlValueProps) {
  const { href, domain, display } = parseUrl(url)
  return (
    <ContactValueFrame
      {...look}
      kind="link"
      state={state}
      glyph={icon ? <GlobeGlyph /> : undefined}
      text={display}
      copyText={href ?? url}
      query={domain}
      record={() => ({
        kind: 'Web address',
        id: href ?? url,
        title: title || domain,
        subtitle: title ? display : owner || display,
        glyph: GlobeGlyph,
        callout: stateCallout(state),
        body: [{ property: 'Domain', value: domain }, ...(owner && title ? [{ property: 'For', value: owner }] : [])],
        primary: state === 'ok' && href ? { label: 'Open', onSelect: () => void openWindow(href) } : undefined,
        copyData: { url: href ?? url, domain, ...(title && { title }) },
      })}
    />
  )
}
