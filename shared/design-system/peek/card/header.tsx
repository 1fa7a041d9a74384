/*
 * Draws the top of a card: title, optional lines around it, trailing controls, and a rule below.
 * The card's context decides much of it: the spacing, the heading level and, inside a window, the
 * close handler, the id that labels the window and the drag handle. The whole header is the
 * handle, so the id and the trailing controls are marked as places where no drag starts.
 */
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import type { ReactNode } from 'react'
import { PeekCloseButton } from './close-button'
import { densitySpacing, usePeekContext } from './contexts'
import { PeekRule } from './rule'
import { ScrollBox } from './scroll-box'

export interface PeekHeaderProps {
  title: ReactNode
  subtitle?: ReactNode
  /** Before the title: an avatar or a glyph. */
  leading?: ReactNode
  trailing?: ReactNode
  /** A line under the title, in the favourite colour. */
  pinned?: ReactNode
  /** Under the subtitle: a record id chip, for instance. */
  id?: ReactNode
  /**
   * Cuts the title to one line, but only when it is a plain string; another node wraps as usual.
   */
  singleLine?: boolean
  /**
   * Used only when the card's window brings no close handler of its own.
   */
  onClose?(): void
}

export function PeekHeader({
  title,
  subtitle,
  leading,
  trailing,
  pinned,
  id,
  singleLine = false,
  onClose,
}: PeekHeaderProps) {
  const card = usePeekContext()
  const { side, header } = densitySpacing(card)
  const isPage = card.heading === 'page'
  // As the heading of a page the title is an h1 with larger type; in a card it is an h3.
  const Heading = isPage ? 'h1' : 'h3'
  // Set only for a title that gets truncated, so the full text can still be read in the tooltip;
  // otherwise undefined leaves the attribute out.
  const cutTitle = singleLine && typeof title === 'string' ? title : undefined
  // The window's handler wins over the prop. With neither there is no close button, and without
  // trailing content the whole trailing box is left out.
  const close = card.window?.onClose ?? onClose

  return (
    <>
      <div data-orvek-peek-header="" {...card.window?.dragHandle} className={cn(side, header)}>
        <div className={cn('flex min-w-0 grow items-start gap-2', isPage ? 'basis-64' : 'basis-28')}>
          {isGiven(leading) && <span className={cn('orvek-peek-leading', isPage && 'mt-1.5')}>{leading}</span>}
          <div className="flex min-w-0 flex-1 flex-col gap-0.5">
            {/* An endless title scrolls, and leaves the card its body and its buttons. */}
            <ScrollBox className={isPage ? undefined : 'max-h-20'}>
              <Heading
                id={card.window?.titleId}
                dir="auto"
                title={cutTitle}
                className={cn(isPage ? 'text-title-1' : 'orvek-peek-title', cutTitle ? 'truncate' : 'wrap-anywhere')}
              >
                {title}
              </Heading>
            </ScrollBox>
            {isGiven(pinned) && (
              <div className="truncate font-medium text-(--orvek-peek-favorite-ink) text-footnote">{pinned}</div>
            )}
            {isGiven(subtitle) && (
              <div dir="auto" className="orvek-peek-meta truncate">
                {subtitle}
              </div>
            )}
            {isGiven(id) && (
              <div data-peek-no-drag="" className="flex max-w-full self-start">
                {id}
              </div>
            )}
          </div>
        </div>
        {(isGiven(trailing) || close) && (
          <div data-peek-no-drag="" className="orvek-peek-trailing">
            {trailing}
            {close && <PeekCloseButton onClose={close} />}
          </div>
        )}
      </div>
      <PeekRule />
    </>
  )
}
