import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import type { IconSource } from '@quendal/design-system/draw-icon'
import type { ReactNode } from 'react'
import { CardActions, type CardBasics, CardHeading, cardIcon, MOST_SHOWN, mainAction } from './card-parts'
import { type ArtChip, type ArtKind, InvitationArt } from './invitation-art'

export interface PageInvitationProps extends CardBasics {
  /** A few words above the title. */
  label?: ReactNode
  points?: readonly { icon: IconSource; title: string; line?: ReactNode }[]
  art?: ArtKind
  artChips?: readonly ArtChip[]
}

export function PageInvitation(props: PageInvitationProps) {
  const {
    title,
    description,
    hint,
    label,
    points = [],
    secondaryButton,
    art = 'rows',
    artChips = [],
    className,
  } = props
  return (
    <section
      data-empty-page-invitation=""
      className={cn(
        'wrap-anywhere grid grid-cols-1 items-center gap-8 rounded-panel bg-linear-to-br from-primary/8 to-primary/3 p-[clamp(0.75rem,5%,2.5rem)] md:grid-cols-2',
        className,
      )}
    >
      <div className="flex flex-col items-start gap-2">
        {isGiven(label) && (
          <p data-invitation-label="" className="font-semibold text-callout text-primary-ink">
            {label}
          </p>
        )}
        <CardHeading as="h2" title={title} hint={hint} className="text-title-1" />
        {isGiven(description) && <div className="text-muted-foreground">{description}</div>}
        {points.length > 0 && (
          <ul data-invitation-points="" className="mt-3 flex flex-col gap-3.5">
            {points.slice(0, MOST_SHOWN).map((point) => (
              <li key={point.title} className="flex flex-wrap gap-x-3 gap-y-1">
                <span
                  aria-hidden
                  className="grid size-8 shrink-0 place-items-center rounded-lg bg-primary/12 text-primary-ink"
                >
                  {cardIcon(point.icon, 'size-4.5')}
                </span>
                <div className="flex-1 basis-32">
                  <b className="block font-semibold">{point.title}</b>
                  <span className="text-callout text-muted-foreground">{point.line}</span>
                </div>
              </li>
            ))}
          </ul>
        )}
        <CardActions
          data-invitation-action=""
          main={mainAction(props, { variant: 'primary', size: 'lg' })}
          secondary={secondaryButton}
          className="mt-4"
        />
      </div>
      <InvitationArt kind={art} chips={artChips.slice(0, MOST_SHOWN)} />
    </section>
  )
}
