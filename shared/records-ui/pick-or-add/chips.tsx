/*
 * Draws chosen values as chips: people with an avatar, other choices as badges, both with an
 * optional button to remove them. ChipsRow hands each entry to ChosenChip, which passes people on
 * to PersonChip. Nothing is kept here, so removing calls back to the owner of the choice, and the
 * chip goes once the owner passes a list without it.
 */
import { Avatar, AvatarFallback } from '@quendal/design-system/avatar'
import { Badge } from '@quendal/design-system/badge'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { XGlyph } from '@quendal/icons/glyphs'
import { initialsOf } from '@quendal/kit/format'

const AVATAR_SIZES = { sm: 'size-4 text-[0.5rem]', md: 'size-5 text-[0.5625rem]' }

/**
 * Hidden from screen readers, since it shows mere initials. Whoever uses it has to give the name
 * as text beside it.
 */
export function PersonAvatar({ name, size = 'sm' }: { name: string; size?: keyof typeof AVATAR_SIZES }) {
  return (
    <Avatar data-records-person-avatar="" aria-hidden className={AVATAR_SIZES[size]}>
      <AvatarFallback>{initialsOf(name, { splitHandles: true, dropHonorifics: true })}</AvatarFallback>
    </Avatar>
  )
}

function RemoveButton({ name, onRemove }: { name: string; onRemove(): void }) {
  return (
    <Button
      variant="quiet"
      placement="inline"
      removes
      aria-label={`Remove ${name}`}
      icon={<XGlyph />}
      onClick={(event) => {
        // The press must not reach the row or the cell behind.
        event.stopPropagation()
        onRemove()
      }}
    />
  )
}

export interface PersonChipProps {
  name: string
  onRemove?(): void
  onOpen?(): void
  className?: string
}

/**
 * With onOpen the name is a button, without it plain text that is cut off when space is short. The
 * title on the outer element keeps the full name within reach.
 */
export function PersonChip({ name, onRemove, onOpen, className }: PersonChipProps) {
  return (
    <span
      data-records-person-chip=""
      title={name}
      className={cn('inline-flex min-w-0 max-w-full items-center gap-1 text-callout', className)}
    >
      <PersonAvatar name={name} />
      {onOpen ? (
        <Button variant="link" placement="inline" data-records-person-open="" onClick={() => onOpen()}>
          {name}
        </Button>
      ) : (
        <span dir="auto" className="min-w-0 truncate">
          {name}
        </span>
      )}
      {onRemove && <RemoveButton name={name} onRemove={onRemove} />}
    </span>
  )
}

/**
 * The id serves as React's key in ChipsRow, so it must be unique within one row. Two choices may
 * share a label.
 */
export interface PickChip {
  readonly id: string
  readonly label: string
  /** Classes that colour it. */
  readonly chip?: string
  readonly person?: boolean
  /** Without it the chip stays. */
  onRemove?(): void
}

export function ChosenChip({
  label,
  chip,
  person,
  onRemove,
  className,
}: Omit<PickChip, 'id'> & { className?: string }) {
  // The colour classes in "chip" aren't passed on for a person, and neither is a way to open one,
  // so the name is plain text here.
  if (person) return <PersonChip name={label} onRemove={onRemove} className={className} />
  return (
    <Badge variant="secondary" clamp="row" data-pick-chip="" title={label} className={cn(chip, className)}>
      <span dir="auto" className="min-w-0 truncate">
        {label}
      </span>
      {onRemove && <RemoveButton name={label} onRemove={onRemove} />}
    </Badge>
  )
}

export function ChipsRow({ chips, className }: { chips: readonly PickChip[]; className?: string }) {
  // Without this, an empty row would still be an element and take up a gap in its parent's layout.
  if (chips.length === 0) return null
  return (
    <div data-pick-chips="" className={cn('flex min-w-0 flex-wrap items-center gap-1', className)}>
      {chips.map(({ id, ...chip }) => (
        <ChosenChip key={id} {...chip} />
      ))}
    </div>
  )
}
