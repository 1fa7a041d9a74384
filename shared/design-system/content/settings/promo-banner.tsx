/*
 * Lays out a banner as a named section: a decorative icon, a text block, then chips and an action.
 * Only the title is required; the other texts, the chips and the action get no wrapper when they
 * aren't given, so no empty boxes take up room.
 */
import { flag } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { ControlRow } from '@quendal/design-system/control-button'
import type { ReactNode } from 'react'

export interface PromoBannerProps {
  icon?: ReactNode
  eyebrow?: ReactNode
  title: ReactNode
  line?: ReactNode
  chips?: ReactNode
  action?: ReactNode
  /**
   * Any string is passed on as a data attribute, for the style sheet to match; it is "primary"
   * when left out.
   */
  tone?: string
  /** Long texts wrap instead of being cut. */
  wrap?: boolean
  className?: string
  'aria-label'?: string
}

export function PromoBanner({
  icon,
  eyebrow,
  title,
  line,
  chips,
  action,
  tone = 'primary',
  wrap,
  className,
  'aria-label': name,
}: PromoBannerProps) {
  // The section's name is the given label, else the eyebrow when that is a non-empty string, else
  // "Featured". An eyebrow of "New" names it "New", but an element can't serve as a name. The dot
  // between eyebrow and title is not read out, and the explicit spaces keep the words apart.
  return (
    <section
      aria-label={name ?? ((typeof eyebrow === 'string' && eyebrow) || 'Featured')}
      data-orvek-promo=""
      data-tone={tone}
      data-wrap={flag(wrap)}
      className={cn('orvek-control-promo', className)}
    >
      <span className="orvek-control-promo-disc" aria-hidden>
        {icon}
      </span>
      <div className="orvek-control-promo-text">
        <p className="orvek-control-promo-head">
          {isGiven(eyebrow) && (
            <>
              <span className="orvek-control-promo-eyebrow">{eyebrow}</span>{' '}
              <span className="orvek-control-promo-eyebrow" aria-hidden>
                ·
              </span>{' '}
            </>
          )}
          <span className="orvek-control-promo-title">{title}</span>
        </p>
        {isGiven(line) && <p className="orvek-control-promo-line">{line}</p>}
      </div>
      {isGiven(chips) && <div className="orvek-control-promo-chips">{chips}</div>}
      {isGiven(action) && (
        <ControlRow nowrap className="orvek-control-promo-action">
          {action}
        </ControlRow>
      )}
    </section>
  )
}
