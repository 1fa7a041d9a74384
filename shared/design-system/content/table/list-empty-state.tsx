/*
 * Draws what a list shows when it has no rows. `ListEmptyState` sorts its input into three kinds:
 * content drawn as it is, a short centred text, or a large card, which it leaves to
 * `ListFrontDoorCard`. In each case the outer element carries `data-list-empty`, so an empty list
 * can be found the same way whatever it shows.
 */
import { isGiven } from '@quendal/design-system/children'
import { EmptyStateCard, type EmptyStateCardProps } from '@quendal/design-system/empty-state'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { isValidElement, type ReactNode } from 'react'

/**
 * `Extract` picks one variant out of the card's union of props by its `form`, so the types here
 * follow the card's own.
 */
type Invitation = Extract<EmptyStateCardProps, { form: 'invitation' }>
type FrontDoor = Extract<EmptyStateCardProps, { form?: undefined }>

export interface EmptyStateSpec {
  readonly title: string
  readonly description?: string
  readonly icon?: ReactNode
  readonly action?: ReactNode
  /** A large card in place of the few lines. */
  readonly frontDoor?: {
    readonly invitation?: Pick<Invitation, 'label' | 'points' | 'art' | 'artChips'>
    readonly icon?: FrontDoor['icon']
    readonly doors?: FrontDoor['doors']
    readonly secondaryAction?: ReactNode
  }
}

/**
 * A React element is an object as well, so it is ruled out by name; otherwise the owner's own
 * drawing might be read as a specification.
 */
const isSpec = (state: unknown): state is EmptyStateSpec =>
  isPlainRecord(state) && !isValidElement(state) && typeof state.title === 'string'

export function ListEmptyState({ emptyState }: { emptyState: EmptyStateSpec | ReactNode }) {
  if (!isSpec(emptyState)) return <div data-list-empty="">{emptyState}</div>
  // An empty `frontDoor` object is enough to choose the card.
  if (emptyState.frontDoor) {
    return (
      <div data-list-empty="">
        <ListFrontDoorCard state={emptyState} />
      </div>
    )
  }
  const { icon, title, description, action } = emptyState
  return (
    <div data-list-empty="" className="flex flex-col items-center gap-1 px-4 py-8 text-center">
      {isGiven(icon) && <span className="text-muted-foreground [&>svg]:size-6">{icon}</span>}
      <p className="font-medium text-sm">{title}</p>
      {description && <p className="text-muted-foreground text-xs">{description}</p>}
      {isGiven(action) && <div className="mt-2">{action}</div>}
    </div>
  )
}

export function ListFrontDoorCard({ state }: { state: EmptyStateSpec }) {
  const { title, description = '', action, frontDoor } = state
  if (!frontDoor) return null
  const { invitation, icon, doors, secondaryAction } = frontDoor
  const shared = { title, description, action, secondaryButton: secondaryAction }
  // An invitation wins: when there is one, `icon` and `doors` are not passed on.
  if (invitation) return <EmptyStateCard form="invitation" {...shared} {...invitation} />
  return <EmptyStateCard frontDoor {...shared} icon={icon} doors={doors} />
}
