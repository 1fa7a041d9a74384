/*
 * Draws what stands in place of media that failed: a bare glyph in very small boxes, otherwise a
 * panel with headline, address and a button to copy it, plus alt text and file id where there is
 * room. The reason it is given settles the headline, the accessible name, whether a download is
 * offered and whether the failure is reported. The report is sent from an effect, so drawing
 * itself stays free of it.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { useCopyFlash } from '@quendal/design-system/copy-flash'
import { stopPropagation } from '@quendal/design-system/press/stop-propagation'
import { CheckGlyph, CopyGlyph, DownloadGlyph } from '@quendal/icons/glyphs'
import { copyTextToClipboard } from '@quendal/kit/clipboard'
import { clientLazy } from '@quendal/kit/lazy'
import { type ReactNode, useEffect } from 'react'
import { type MediaElementType, mediaFailureLabel } from './failure-label'
import type { MediaRef } from './media-client'
import { type MediaFailure, useMediaFailureReporter } from './media-host-ports'
import type { MediaBox } from './media-placeholder'
import { mediaRefLabel } from './media-refs'
import { useMediaActions } from './use-media-actions'

/**
 * Both limits are compared with the smaller side and exclude the limit itself: 32 leaves just the
 * glyph, 64 and 128 give the compact panel, 256 the full one.
 */
const TINY = 64
const COMPACT = 140

const RecordId = clientLazy(async () => (await import('@quendal/design-system/record-id')).RecordId)

interface MediaFailurePanelProps {
  address: string
  mediaRef: MediaRef | null | undefined
  type: MediaElementType
  phase: MediaFailure['phase']
  reason?: string | null
  alt?: string
  box: MediaBox
  glyph: ReactNode
}

/** Says why media don't show, and gives what a report of it needs. */
export function MediaFailurePanel(props: MediaFailurePanelProps) {
  const { address, mediaRef, type, phase, alt, box, glyph } = props
  // `unknown` tells a reader nothing, so it is treated as no reason: general headline, and a
  // report.
  const reason = props.reason === 'unknown' ? null : props.reason
  const report = useMediaFailureReporter()
  const { isAvailable, run, busy } = useMediaActions(mediaRef, { alt })
  const label = mediaRefLabel(mediaRef, address)
  useEffect(() => {
    // A named reason explains itself and isn't reported from here. The dependencies are plain
    // words besides `report`, so a render that changes none of them sends nothing more.
    if (reason) return
    const message = `media unavailable panel rendered for ${type} (${phase} failure)`
    report({ phase, terminal: true, mediaRef: label, message })
  }, [reason, report, phase, type, label])

  const headline = mediaFailureLabel(type, reason)
  // With `deleted` the name equals the headline, "Image archived". Without a reason they differ:
  // the headline reads "Image failed to load", the name "Failed to load img".
  const name = reason ? headline : `Failed to load ${type}`
  const fileId = mediaRef && typeof mediaRef === 'object' && 'file_id' in mediaRef ? mediaRef.file_id : undefined
  // Name and address are there in every case; an empty alt text or a missing file id is filtered
  // out and leaves no blank line.
  const title = [name, alt && `alt: ${alt}`, `url: ${address}`, fileId && `file_id: ${fileId}`]
    .filter(Boolean)
    .join('\n')
  // A side that isn't given counts as endless. A box of 300 by 50 is judged by 50 and gets the
  // glyph, while a box without sizes gets the full panel.
  const smallest = Math.min(box.width ?? Number.POSITIVE_INFINITY, box.height ?? Number.POSITIVE_INFINITY)
  if (smallest < TINY) {
    return (
      <span
        role="img"
        aria-label={alt ? `${name}: ${alt}` : name}
        title={title}
        style={{ width: box.width, height: box.height }}
        className={cn('inline-grid place-items-center bg-muted text-muted-foreground', box.className)}
      >
        {glyph}
      </span>
    )
  }
  const isCompact = smallest < COMPACT
  // The height is a minimum here, so the panel can grow with its text; the glyph above keeps the
  // exact size.
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset can't stand in a paragraph.
    <span
      role="group"
      aria-label={name}
      title={title}
      style={{ width: box.width, minHeight: box.height }}
      className={cn(
        'wrap-anywhere inline-flex min-w-0 flex-col gap-1 bg-muted p-2 text-muted-foreground text-xs',
        box.className,
      )}
    >
      <span className="flex items-center gap-1.5 font-medium text-foreground">
        {glyph}
        <span className="min-w-0 flex-1">{headline}</span>
        {reason === 'not_previewable' && isAvailable('download') && (
          <Button
            variant="quiet"
            size="xs"
            icon={<DownloadGlyph />}
            aria-label="Download"
            title="Download"
            disabled={busy === 'download'}
            onClick={(event) => {
              // Keeps the press from handlers around the panel, which would take it for a press on
              // the media.
              stopPropagation(event)
              return run('download')
            }}
          />
        )}
      </span>
      {alt && !isCompact && <span className="truncate">{alt}</span>}
      <AddressRow address={address} />
      {fileId && !isCompact && <RecordId value={fileId} label="File" token="file" show="full" />}
    </span>
  )
}

function AddressRow({ address }: { address: string }) {
  const { copied, flash } = useCopyFlash()
  // `URL.parse` gives null for text that isn't an address and doesn't throw. `unresolved-media`
  // ends there, and `file:` with an id parses but has no host; both are then shown whole, with an
  // empty `rest`.
  const url = URL.parse(address)
  // Path and query follow the host, as in `/plan.png?v=2`; a lone `/` is left out below.
  const rest = url?.host ? `${url.pathname}${url.search}` : ''
  const label = copied ? 'URL copied' : 'Copy URL'
  return (
    <span className="flex items-center gap-1">
      <span className="min-w-0 flex-1 truncate">
        <span className="font-medium">{url?.host || address}</span>
        {rest !== '/' && rest}
      </span>
      <Button
        variant="quiet"
        size="xs"
        icon={copied ? <CheckGlyph /> : <CopyGlyph />}
        aria-label={label}
        title={label}
        onClick={async (event) => {
          stopPropagation(event)
          // The check mark and "URL copied" appear only if the copy went through.
          if (await copyTextToClipboard(address)) flash()
        }}
      />
    </span>
  )
}
