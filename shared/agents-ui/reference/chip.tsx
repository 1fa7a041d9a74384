import type { DirectiveItem } from '@quendal/content-ir/directives'
import { Spinner } from '@quendal/design-system/spinner'
import { ExternalLinkGlyph, UnlinkGlyph } from '@quendal/icons/glyphs'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { openWindow } from '@quendal/kit/outbound'
import { WebPageLink } from '@quendal/records/entity-refs/web-page-link'
import type { MouseEvent } from 'react'
import { referenceGlyph } from './glyphs'
import { useReference } from './use-reference'

const CHIP = 'inline-flex min-h-6 min-w-0 max-w-full items-center gap-1 rounded-md px-1.5 text-callout'
const OPENS = `${CHIP} focus-ring text-foreground no-underline`
const GROUND = 'rounded-md bg-muted hover:bg-accent'

/** The address, when it leads to a web page. */
function webAddressOf(url: string | undefined): string | null {
  const address = nullIfThrown(() => new URL(url?.trim() ?? ''))
  return address && /^https?:$/.test(address.protocol) && address.hostname ? address.href : null
}

/** A thing that isn't there any more, or was never shared with the person. */
function MissingReferenceChip({ label }: { label: string }) {
  return (
    <span
      title="Unavailable — archived, or not shared with you"
      className={`${CHIP} border border-border border-dashed text-muted-foreground`}
    >
      <UnlinkGlyph className="size-3.5 shrink-0" />
      <span className="truncate">{label}</span>
      <span className="shrink-0">· Not found</span>
    </span>
  )
}

/** A thing that an agent names, in the flow of its answer. */
export function ReferenceChip({ item, type }: { item: DirectiveItem; type: string }) {
  const reference = useReference(item, type, 'chip')
  const { display, status, name, navigate, href, newTabHref, door } = reference
  if (status === 'missing') return <MissingReferenceChip label={name} />

  const webAddress = type === 'url' ? webAddressOf(reference.fields.url) : null
  const Glyph = referenceGlyph(type)
  const face = (
    <>
      <Glyph className="size-3.5 shrink-0 text-muted-foreground" />
      <span className="truncate">{name}</span>
      {status === 'loading' && <Spinner size="2xs" tone="muted" />}
      {door.trashed && <span className="shrink-0 text-muted-foreground">(archived)</span>}
    </>
  )
  if (webAddress) {
    return (
      <button
        type="button"
        title={webAddress}
        className={`${OPENS} ${GROUND} text-start`}
        onClick={() => void openWindow(webAddress, '_blank', 'noopener')}
      >
        {face}
      </button>
    )
  }
  if (!reference.canOpen) {
    return (
      <span title={display} className={`${CHIP} bg-muted`}>
        {face}
      </span>
    )
  }

  function followInApp(event: MouseEvent): void {
    if (!navigate || !href || event.metaKey || event.ctrlKey) return
    event.preventDefault()
    navigate(href)
  }
  return (
    <span className="inline-flex min-w-0 max-w-full items-center">
      {/* What opens another tab has its place in the chip, so that none is left free in the line. */}
      <span className={`group/reference inline-flex min-w-0 items-center ${GROUND}`}>
        {href ? (
          <a href={href} title={door.title} className={OPENS} onClick={followInApp}>
            {face}
          </a>
        ) : (
          <button type="button" title={door.title} className={OPENS} onClick={() => void door.activate()}>
            {face}
          </button>
        )}
        {newTabHref && (
          <WebPageLink
            href={newTabHref}
            title={`Open ${name} in a new tab`}
            aria-label={`Open ${name} in a new tab`}
            className="focus-ring inline-flex size-6 shrink-0 items-center justify-center rounded-md text-muted-foreground opacity-0 hover:text-foreground focus-visible:opacity-100 group-hover/reference:opacity-100 pointer-coarse:hidden"
          >
            <ExternalLinkGlyph className="size-3.5" />
          </WebPageLink>
        )}
      </span>
      {door.peek}
    </span>
  )
}
