import { flag } from '@quendal/design-system/attributes'
import { Checkbox } from '@quendal/design-system/checkbox'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { useNextFocus } from '@quendal/design-system/next-focus'
import { GripVerticalGlyph } from '@quendal/icons/glyphs'
import { isImeKey } from '@quendal/kit/keys'
import { type KeyboardEvent, type PointerEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { moveId } from './order'
import { type RowDrag, useRowDrag } from './use-row-drag'

export interface ReorderItem {
  readonly id: string
  readonly label: string
  readonly checked: boolean
  readonly icon?: ReactNode
}

export interface ReorderListProps {
  items: readonly ReorderItem[]
  onReorder(ids: string[]): void
  onToggle(id: string, checked: boolean): void
  className?: string
  'aria-label'?: string
}

const STEPS = new Map([
  ['ArrowUp', -1],
  ['ArrowDown', 1],
])

/** A list whose items are switched on and off, and put in order by dragging or by the arrow keys. */
export function ReorderList({ items, onReorder, onToggle, className, 'aria-label': name }: ReorderListProps) {
  const ids = items.map(({ id }) => id)
  const order = JSON.stringify(ids)
  const list = useRef<HTMLUListElement>(null)
  const [said, setSaid] = useState('')
  const movedByKey = useRef<string>(undefined)

  function move(id: string, index: number, byKey: boolean): void {
    const next = moveId(ids, id, index)
    if (JSON.stringify(next) === order) return
    movedByKey.current = byKey ? id : undefined
    const label = items.find((item) => item.id === id)?.label ?? id
    setSaid(`${label}, position ${next.indexOf(id) + 1} of ${next.length}`)
    onReorder(next)
  }
  const { drag, press } = useRowDrag(list, order, (id, index) => move(id, index, false))

  // A row that moves in the page loses the keyboard.
  // biome-ignore lint/correctness/useExhaustiveDependencies: it runs with each new order.
  useLayoutEffect(() => {
    const id = movedByKey.current
    movedByKey.current = undefined
    const { activeElement } = document
    const isFree = activeElement === null || activeElement === document.body || list.current?.contains(activeElement)
    if (id === undefined || !isFree) return
    list.current?.querySelector<HTMLElement>(`[data-reorder-row="${CSS.escape(id)}"] [data-reorder-handle]`)?.focus()
  }, [order])

  function handleKey(event: KeyboardEvent, id: string): void {
    const step = STEPS.get(event.key)
    if (step === undefined || isImeKey(event)) return
    event.preventDefault()
    move(id, Math.max(0, ids.indexOf(id) + step), true)
  }

  return (
    <div data-reorder-list="" className={cn('flex min-w-0 flex-col', className)}>
      <ul ref={list} aria-label={name} className="grid grid-cols-1 gap-2">
        {items.map((item) => (
          <Row
            key={item.id}
            item={item}
            drag={drag?.id === item.id ? drag : undefined}
            onToggle={onToggle}
            onHandlePress={press}
            onHandleKey={handleKey}
          />
        ))}
      </ul>
      {drag && <span className="sr-only">{`Dropping at position ${drag.target + 1}`}</span>}
      <span role="status" aria-live="polite" data-reorder-said="" className="sr-only">
        {said}
      </span>
    </div>
  )
}

interface RowProps extends Pick<ReorderListProps, 'onToggle'> {
  item: ReorderItem
  drag: RowDrag | undefined
  onHandlePress(event: PointerEvent, id: string): void
  onHandleKey(event: KeyboardEvent, id: string): void
}

function Row({ item: { id, label, checked, icon }, drag, onToggle, onHandlePress, onHandleKey }: RowProps) {
  const row = useRef<HTMLLIElement>(null)
  useNextFocus(row, '[data-reorder-row]')
  return (
    <li
      ref={row}
      data-reorder-row={id}
      data-dragging={flag(drag)}
      style={drag && { transform: `translateY(${drag.dy}px)` }}
      className={cn(
        'relative flex min-h-14 items-center rounded-xl border bg-card pe-2',
        drag && 'z-1 shadow-(--elevation-popover)',
      )}
    >
      {/* biome-ignore lint/a11y/noLabelWithoutControl: the tick box is its control. */}
      <label className="flex min-w-0 flex-1 cursor-pointer items-center gap-3 self-stretch ps-4">
        <Checkbox
          size="lg"
          className="rounded-full"
          aria-label={label}
          checked={checked}
          onCheckedChange={(next) => onToggle(id, next === true)}
        />
        {icon}
        <span title={label} className="truncate">
          {label}
        </span>
      </label>
      <Button
        variant="quiet"
        icon={<GripVerticalGlyph />}
        aria-label={`Move ${label}`}
        title="Drag, or use the arrow keys"
        data-reorder-handle=""
        className="cursor-grab touch-none"
        onPointerDown={(event) => onHandlePress(event, id)}
        onKeyDown={(event) => onHandleKey(event, id)}
      />
    </li>
  )
}
