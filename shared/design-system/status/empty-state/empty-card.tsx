/*
 * Draws the invitation shown where there is nothing yet, in one of three forms: a compact row, a
 * centred card, or a tall front door with artwork, doors and a footer. `EmptyCard` settles the row
 * first, then builds the main action and the text block that the two larger forms share. The
 * pieces common to them come from `card-parts`, and `Doors` lays out the ways to start.
 */
import type { Word } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import type { IconSource } from '@quendal/design-system/draw-icon'
import { Tile } from '@quendal/design-system/tile'
import type { ReactNode } from 'react'
import { CardActions, type CardBasics, CardHeading, cardIcon, MOST_SHOWN, mainAction } from './card-parts'
import { InvitationRow } from './invitation-row'

/** One way to start. */
interface Door {
  icon: IconSource
  /**
   * Also serves as the React key, so titles must differ among the doors of one card.
   */
  title: string
  line?: ReactNode
  tone?: string
  disabled?: boolean
  onPress: () => unknown
}

export interface EmptyCardProps extends CardBasics {
  icon?: IconSource
  tone?: Word<'primary' | 'success'>
  /** The tall form, for the first page of something. */
  frontDoor?: boolean
  doors?: readonly Door[]
  /** Takes the icon's place in a front door. */
  artwork?: ReactNode
  footer?: ReactNode
  /**
   * Only `card` changes anything; `page` and no size at all lead to the same larger forms.
   */
  size?: 'page' | 'card'
}

/**
 * Indexed by the number of doors less one: two doors take entry 1, with two columns from the `sm`
 * width up. There must be as many entries as `MOST_SHOWN` allows doors.
 */
const DOOR_COLUMNS = ['max-w-xs', 'max-w-lg sm:grid-cols-2', 'max-w-3xl sm:grid-cols-3']

export function EmptyCard(props: EmptyCardProps) {
  const { title, description, hint, icon, secondaryButton, frontDoor, doors = [], artwork, footer, className } = props
  // The row is handed only the title, icon, main action and class, so a description, hint, second
  // button, doors or footer given along with this size are not drawn.
  if (props.size === 'card') {
    return (
      <InvitationRow
        title={title}
        icon={icon}
        action={mainAction(props, { variant: 'outline' })}
        className={className}
      />
    )
  }

  const success = props.tone === 'success'
  const tone = success ? 'success' : 'primary'
  // A success card gets an outlined button in its own tone, any other card a filled primary one.
  // `hero` is passed on only as the front door sets it.
  const action = mainAction(props, {
    hero: frontDoor,
    ...(success ? { variant: 'outline', tone } : { variant: 'primary' }),
  })
  // Shared by both larger forms. Without a description a small spacer stands in, so that the
  // heading keeps some distance from what follows.
  const textAndActions = (
    <>
      {isGiven(description) ? (
        <div className="mt-1.5 max-w-md text-balance text-muted-foreground">{description}</div>
      ) : (
        <div className="h-1.5" />
      )}
      <CardActions main={action} secondary={secondaryButton} className="mt-5 justify-center" />
    </>
  )

  // The plain card leaves out artwork, doors and footer, and uses an `h3` where the front door has
  // an `h2`.
  if (!frontDoor) {
    return (
      <div data-tone={tone} className={cn('orvek-hue-card py-10', className)}>
        <div className="orvek-hue-icon" aria-hidden>
          {cardIcon(icon, 'size-12')}
        </div>
        <CardHeading as="h3" title={title} hint={hint} className={cn('text-title-3', success && 'text-success-ink')} />
        {textAndActions}
      </div>
    )
  }

  return (
    <div
      data-tone={tone}
      data-empty-front-door=""
      className={cn('orvek-hue-card orvek-hue-glow min-h-96 py-12', className)}
    >
      {isGiven(artwork) ? (
        <div data-front-door-art="" className="mb-5 max-w-full">
          {artwork}
        </div>
      ) : (
        <div className="orvek-hue-squircle" aria-hidden>
          {cardIcon(icon, 'size-10')}
        </div>
      )}
      <CardHeading as="h2" title={title} hint={hint} className="text-title-1" />
      {textAndActions}
      {doors.length > 0 && <Doors doors={doors.slice(0, MOST_SHOWN)} />}
      {isGiven(footer) && (
        <div data-front-door-footer="" className="mt-6 max-w-full text-callout text-muted-foreground">
          {footer}
        </div>
      )}
    </div>
  )
}

/**
 * Expects one to three doors. The caller cuts the list to `MOST_SHOWN` and skips an empty one, for
 * which the column look-up would find nothing. With five doors given, the first three are shown.
 */
function Doors({ doors }: { doors: readonly Door[] }) {
  return (
    <div className={cn('mt-8 grid w-full gap-3', DOOR_COLUMNS[doors.length - 1])}>
      {doors.map(({ icon, title, line, tone, disabled, onPress }) => (
        <Tile
          key={title}
          hero
          layout="adaptive"
          icon={cardIcon(icon, 'size-5')}
          {...{ title, line, tone, disabled }}
          onClick={() => onPress()}
        />
      ))}
    </div>
  )
}
