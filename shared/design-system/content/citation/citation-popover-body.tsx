/*
 * Draws the card of a citation's source: icon and name on top, then the locator, the excerpt as a
 * quotation and a button that opens the source. The name is always there, and the other parts are
 * left out when their props are not given. The card holds no state and does not close itself: the
 * popover around it passes in an opener that closes first and then runs the caller's.
 */
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { ExternalLinkIcon15, FileTextIcon15 } from '@quendal/icons/icons-15'
import type { ReactNode } from 'react'
import type { CitationLook } from './citation-face'

export interface CitationPopoverBodyProps extends Pick<CitationLook, 'icon' | 'label'> {
  /** Where in the source the statement stands. */
  locator?: ReactNode
  excerpt?: ReactNode
  /** Cuts the excerpt after six lines. */
  clampExcerpt?: boolean
  /**
   * Without it the card has no button. It is called without the click event and its result is
   * dropped here, so a failure is for the passed function to handle.
   */
  onOpen?: () => unknown
  openLabel?: string
}

/** The card of a citation's source. */
export function CitationPopoverBody({
  icon: Icon,
  label,
  locator,
  excerpt,
  clampExcerpt = false,
  onOpen,
  openLabel = 'Open source',
}: CitationPopoverBodyProps) {
  return (
    <div className="wrap-anywhere flex min-w-0 flex-col gap-2.5 text-body">
      <div className="flex gap-2">
        {Icon && <Icon className="orvek-line-icon text-muted-foreground" />}
        <div className="min-w-0">
          <p className="truncate font-medium">{label}</p>
          {isGiven(locator) && <p className="text-footnote text-muted-foreground">{locator}</p>}
        </div>
      </div>
      {isGiven(excerpt) && (
        <blockquote className="flex gap-2 rounded-md bg-muted p-2.5 text-callout">
          <FileTextIcon15 className="orvek-line-icon-xs text-muted-foreground" />
          <div className={cn('min-w-0', clampExcerpt && 'line-clamp-6')}>{excerpt}</div>
        </blockquote>
      )}
      {onOpen && (
        <Button variant="link" size="sm" icon={<ExternalLinkIcon15 />} className="self-start" onClick={() => onOpen()}>
          {openLabel}
        </Button>
      )}
    </div>
  )
}
