import { MailGlyph, TriangleAlertGlyph } from '@quendal/icons/glyphs'
import { mailtoHref, parseEmail, parseUrl } from '../addresses'
import { ContactValueFrame, type ContactValueLook } from '../frame/contact-value-frame'
import { stateCallout } from '../state'

export interface EmailValueProps extends ContactValueLook {
  email: string
  wrap?: boolean
}

export function EmailValue({ email, owner, state = 'ok', ...look }: EmailValueProps) {
  const { address, domain, valid } = parseEmail(email)
  const isOk = state === 'ok'
  const works = valid && isOk
  return (
    <ContactValueFrame
      {...look}
      kind="email"
      state={state}
      glyph={<MailGlyph />}
      text={address}
      copyText={address}
      query={address && `"${address}"`}
      record={() => ({
        kind: 'Email',
        id: address,
        title: address,
        subtitle: owner,
        glyph: MailGlyph,
        callout: stateCallout(state),
        body: [
          ...(isOk && !valid ? [{ fact: 'Not a complete email address', glyph: TriangleAlertGlyph, muted: true }] : []),
          ...(domain
            ? [{ property: 'Domain', value: domain, href: (works && parseUrl(domain).href) || undefined }]
            : []),
        ],
        primary: works ? { label: 'Send email', onSelect: () => location.assign(mailtoHref(address)) } : undefined,
        copyData: { email: address, ...(owner && { owner }) },
      })}
    />
  )
}
