import type { PeekBlock } from '@quendal/design-system/peek/blocks/block'
import { UserGlyph, UsersGlyph } from '@quendal/icons/glyphs'
import { openWindow } from '@quendal/kit/outbound'
import { compactCount, parseSocial } from '../addresses'
import { ContactValueFrame, type ContactValueLook } from '../frame/contact-value-frame'
import { stateCallout } from '../state'
import { SocialMark } from './social-mark'

export interface SocialHandleValueProps extends ContactValueLook {
  /** An address, "@jane" or "jane". */
  value: string
  /** What a bare handle belongs to. */
  platform?: string
  /** The name of the profile. */
  name?: string
  followers?: number
}

const withoutScheme = (href: string): string => href.replace(/^https?:\/\/(?:www\.)?/i, '').replace(/\/$/, '')

export function SocialHandleValue(props: SocialHandleValueProps) {
  const { value, platform: hint, name, followers, owner, state = 'ok', ...look } = props
  const { platform, platformName, handle, display, href } = parseSocial(value, hint)
  const address = (state === 'ok' && href) || undefined
  const glyph = platform === 'other' ? <UserGlyph /> : <SocialMark platform={platform} />

  function facts(): PeekBlock[] {
    return [
      { property: 'Platform', value: platformName },
      ...(handle ? [{ property: 'Handle', value: display }] : []),
      ...(href ? [{ property: 'Link', value: withoutScheme(href), href: address }] : []),
      ...(followers === undefined ? [] : [{ fact: `${compactCount(followers)} followers`, glyph: UsersGlyph }]),
      ...(owner ? [{ property: 'For', value: owner }] : []),
    ]
  }
  return (
    <ContactValueFrame
      {...look}
      kind={`${platformName} handle`}
      state={state}
      glyph={glyph}
      text={display}
      copyText={handle ? display : (href ?? display)}
      query={`${display} ${platformName}`}
      record={() => ({
        kind: 'Social profile',
        id: href ?? display,
        title: name || display,
        subtitle: name ? `${display} · ${platformName}` : platformName,
        glyph,
        callout: stateCallout(state),
        body: facts(),
        primary: address ? { label: 'Open profile', onSelect: () => void openWindow(address) } : undefined,
        copyData: {
          platform: platformName,
          handle: display,
          ...(href && { url: href }),
          ...(followers !== undefined && { followers }),
        },
      })}
    />
  )
}
