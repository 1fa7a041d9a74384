import { cn } from '@quendal/design-system/cn'
import { OutboundLink } from '@quendal/design-system/links/outbound-link'
import { ArrowUpRightGlyph, GlobeGlyph, PanelsTopLeftGlyph, RocketGlyph } from '@quendal/icons/glyphs'
import { plainLinkText, webAddressOf } from '@quendal/records/entity-refs'
import type { ReactNode } from 'react'
import type { OwnSiteLink } from './own-site-link'

const GLYPHS = {
  'company-page': GlobeGlyph,
  hub: PanelsTopLeftGlyph,
  'hub-row': PanelsTopLeftGlyph,
  review: RocketGlyph,
} satisfies Record<OwnSiteLink['kind'], typeof GlobeGlyph>

const LIKE_AN_ADDRESS = /^[a-z\d-]+(?:\.[a-z\d-]+)+(?:\/\S*)?$/i

/** A link to a page of our own, with a name that can be read. */
export function OwnSiteChip({ link, children }: { link: OwnSiteLink; children?: ReactNode }) {
  const { kind, href, label, siteHost } = link
  const Glyph = GLYPHS[kind]
  const words = plainLinkText(children)
  const place = kind === 'review' ? undefined : (siteHost ?? 'Hub')
  return (
    <OutboundLink
      href={webAddressOf(href)}
      title={href}
      data-own-site={kind}
      className={cn(
        'focus-ring inline-flex max-w-full items-center gap-1 rounded-md border bg-card px-1.5 align-bottom text-[0.9375em] text-card-foreground no-underline hover:bg-accent',
        kind === 'review' ? 'border-primary' : 'border-border',
      )}
    >
      <Glyph aria-hidden className="size-[0.9em] shrink-0 text-primary-ink" />
      <span className="max-w-3/4 truncate">{words && !LIKE_AN_ADDRESS.test(words) ? words : label}</span>
      {place && <span className="min-w-0 truncate text-muted-foreground">· {place}</span>}
      <ArrowUpRightGlyph aria-hidden className="size-[0.8em] shrink-0 text-muted-foreground" />
    </OutboundLink>
  )
}
