import { flag } from '@quendal/design-system/attributes'
import { Badge } from '@quendal/design-system/badge'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { menuLookItemClass } from '@quendal/design-system/menu-look/classes'
import { MenuLookRowText } from '@quendal/design-system/menu-look/row-text'
import { swallowEvent, useActionClick } from '@quendal/design-system/press'
import { CheckGlyph, StarGlyph } from '@quendal/icons/glyphs'
import { isImeKey } from '@quendal/kit/keys'
import { type KeyboardEvent, type MouseEvent, memo, type SyntheticEvent, useState } from 'react'
import { OrganizationMark } from './organization-mark'
import type { PickerOrganization } from './picker-order'

export interface PickerRowsContext {
  readonly look: 'default' | 'menu'
  readonly activeId: string | null | undefined
  readonly favoriteIds: ReadonlySet<string>
  readonly alikeIds: ReadonlySet<string>
  onSelect(organization: PickerOrganization): unknown
  onToggleFavorite?(id: string, favorite: boolean): unknown
}

interface OrganizationRowsProps {
  label: string
  organizations: readonly PickerOrganization[]
  context: PickerRowsContext
}

const organizationOf = ({ target }: SyntheticEvent): string | undefined =>
  (target as Element).closest<HTMLElement>('[data-organization]')?.dataset.organization

/** The arrow keys stop at both ends of the list, and mean nothing to what lies around it. */
function moveBetweenOptions(event: KeyboardEvent<HTMLDivElement>): void {
  const options = [...event.currentTarget.querySelectorAll<HTMLElement>('[role="option"]')]
  const at = options.indexOf(document.activeElement as HTMLElement)
  const moves: Record<string, number> = { ArrowDown: at + 1, ArrowUp: at - 1, Home: 0, End: options.length - 1 }
  const next = moves[event.key]
  if (next === undefined || isImeKey(event)) return
  swallowEvent(event)
  options[next]?.focus()
}

/**
 * A list box of organizations. The favourite buttons stand in a column of their own beside it, since a list box holds
 * options alone; the rows of one grid keep each beside its organization.
 */
export function OrganizationRows({ label, organizations, context }: OrganizationRowsProps) {
  const [pointed, setPointed] = useState<string>()
  const [focused, setFocused] = useState<string>()
  const { activeId, onToggleFavorite } = context
  const isListed = (id: string | null | undefined) => organizations.some((organization) => organization.id === id)
  // One row is in the tab order, with its favourite button.
  const stop = [focused, activeId].find(isListed) ?? organizations[0]?.id
  const allRows = { gridRow: `1 / span ${organizations.length}` }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only learns which row is pointed at.
    <div
      className="organization-rows grid grid-cols-[minmax(0,1fr)_auto] gap-x-0.5"
      onPointerOver={(event) => setPointed(organizationOf(event))}
      onPointerLeave={() => setPointed(undefined)}
      onFocus={(event) => setFocused(organizationOf(event))}
    >
      <div
        role="listbox"
        aria-label={label}
        // The ground of a row reaches under its favourite button.
        className={cn(
          'col-start-1 grid min-w-0 grid-cols-1 grid-rows-subgrid',
          onToggleFavorite && 'col-span-2 pointer-coarse:[&_[role=option]]:pe-12! [&_[role=option]]:pe-10!',
        )}
        style={allRows}
        onKeyDown={moveBetweenOptions}
      >
        {organizations.map((organization) => (
          <OrganizationOption
            key={organization.id}
            organization={organization}
            context={context}
            isStop={organization.id === stop}
          />
        ))}
      </div>
      {onToggleFavorite && (
        <div
          className="pointer-events-none relative col-start-2 grid grid-rows-subgrid *:pointer-events-auto"
          style={allRows}
        >
          {organizations.map((organization) => (
            <FavoriteButton
              key={organization.id}
              organization={organization}
              context={context}
              isStop={organization.id === stop}
              isPointed={organization.id === pointed}
            />
          ))}
        </div>
      )}
    </div>
  )
}

interface OrganizationOptionProps {
  organization: PickerOrganization
  context: PickerRowsContext
  isStop: boolean
}

/** A list can be long, and only the row under the pointer changes. */
const FavoriteButton = memo(function FavoriteButton(props: OrganizationOptionProps & { isPointed: boolean }) {
  const { organization, context, isStop, isPointed } = props
  const { id, name } = organization
  const isFavorite = context.favoriteIds.has(id)
  return (
    <Button
      variant="quiet"
      data-slot="organization-picker-favorite"
      data-organization={id}
      data-shown={flag(isFavorite || isPointed)}
      data-stop={flag(isStop)}
      className="self-center opacity-0 focus-visible:opacity-100 data-stop:[.organization-rows:focus-within_&]:opacity-100 data-shown:opacity-100 pointer-coarse:opacity-100"
      tabIndex={isStop ? 0 : -1}
      aria-pressed={isFavorite}
      aria-label={isFavorite ? `Remove ${name} from favorites` : `Add ${name} to favorites`}
      title={isFavorite ? 'Remove from favorites' : 'Add to favorites'}
      icon={<StarGlyph className={isFavorite ? 'fill-warning text-warning' : undefined} />}
      onClick={(event) => {
        swallowEvent(event)
        return context.onToggleFavorite?.(id, !isFavorite)
      }}
    />
  )
})

const OrganizationOption = memo(function OrganizationOption(props: OrganizationOptionProps) {
  const { organization, context, isStop } = props
  const { id, name, abbreviation, logoUrl, color, logo, detail } = organization
  const isActive = id === context.activeId
  const isMenu = context.look === 'menu'
  const press = (event: MouseEvent) => {
    // The press is no press on a link or a popover around the picker.
    swallowEvent(event)
    return context.onSelect(organization)
  }
  const { onClick } = useActionClick(isMenu ? press : undefined)
  const option = {
    role: 'option',
    'aria-selected': isActive,
    'data-organization': id,
    'data-active': flag(isActive),
    tabIndex: isStop ? 0 : -1,
  }
  const ownMark = <OrganizationMark {...{ id, name, abbreviation, logoUrl, color }} size={isMenu ? 'xs' : 'sm'} />
  const mark = <span aria-hidden>{logo || ownMark}</span>
  const lines = [organization.line, context.alikeIds.has(id) && organization.distinguisher].filter(Boolean).join(' · ')
  const line = lines && <span data-slot="organization-picker-line">{lines}</span>
  const favorite = !context.onToggleFavorite && context.favoriteIds.has(id) && (
    <StarGlyph
      role="img"
      aria-hidden={false}
      aria-label="Favorite"
      size={13}
      className="size-[13px]! shrink-0 fill-warning text-warning"
    />
  )

  if (isMenu) {
    const trail = (detail || favorite) && (
      <span className="flex items-center gap-1.5">
        {detail && <span data-slot="organization-picker-detail">{detail}</span>}
        {favorite}
      </span>
    )
    return (
      <button type="button" {...option} data-current={flag(isActive)} className={menuLookItemClass()} onClick={onClick}>
        <MenuLookRowText icon={mark} label={name} description={line} trail={trail} current={isActive} />
      </button>
    )
  }
  return (
    <Button
      {...option}
      variant="quiet"
      placement="row"
      data-pressed={isActive}
      icon={mark}
      iconEnd={isActive && <CheckGlyph />}
      onClick={press}
    >
      <span className="flex min-w-0 flex-1 flex-col py-1 leading-tight">
        <span dir="auto" className="truncate" title={name}>
          {name}
        </span>
        {line && (
          <span dir="auto" className="truncate text-footnote text-muted-foreground">
            {line}
          </span>
        )}
      </span>
      {detail && (
        <Badge variant="secondary" data-slot="organization-picker-detail" className="max-w-2/5">
          {detail}
        </Badge>
      )}
      {favorite}
    </Button>
  )
})
