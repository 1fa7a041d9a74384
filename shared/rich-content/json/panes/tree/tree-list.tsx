import { cn } from '@quendal/design-system/cn'
import { defaultRangeExtractor, measureElement, useVirtualizer } from '@tanstack/react-virtual'
import {
  type CSSProperties,
  type KeyboardEvent,
  memo,
  type ReactNode,
  useCallback,
  useId,
  useMemo,
  useRef,
  useState,
} from 'react'
import type { JsonNode } from './node'
import type { TreeRow, TreeRows } from './rows'

interface TreeListProps {
  label: string
  rows: TreeRows
  /** Its buttons are reached by Tab in the active row alone. */
  drawRow(row: TreeRow, isActive: boolean): ReactNode
  /** What a screen reader says of a value. */
  nameOf(node: JsonNode): string
  /** Missing while nothing can be closed. */
  onOpen?(node: JsonNode, isOpen: boolean): void
  /** Enter or the space bar on a row. */
  onPress(row: TreeRow): void
  isSelected?(node: JsonNode): boolean
  style?: CSSProperties
  className?: string
}

const ROW_PX = 21
const EDGE_PX = 4
const ROWS_OUT_OF_VIEW = 8

/** Scrolling draws the list again, but no row that stays in view. */
const DrawnRow = memo(
  ({ row, isActive, drawRow }: Pick<TreeListProps, 'drawRow'> & { row: TreeRow; isActive: boolean }) =>
    drawRow(row, isActive),
)

/**
 * The rows of a tree, of which only those in view are drawn. It is one stop of the Tab key: the arrows move, open and
 * close, and Tab goes on to the buttons of the active row.
 */
export function TreeList(props: TreeListProps) {
  const { label, rows, drawRow, nameOf, onOpen, onPress, isSelected, style, className } = props
  const id = useId()
  const box = useRef<HTMLDivElement>(null)
  const [activeRow, setActiveRow] = useState<TreeRow>()
  const [isFocused, setFocused] = useState(false)
  const active = useMemo(() => (activeRow ? Math.max(0, rows.indexOf(activeRow)) : 0), [rows, activeRow])

  const virtualizer = useVirtualizer({
    count: rows.length,
    getScrollElement: () => box.current,
    estimateSize: () => ROW_PX,
    overscan: ROWS_OUT_OF_VIEW,
    paddingStart: EDGE_PX,
    paddingEnd: EDGE_PX,
    // Hidden rows measure nothing, and a list without a height would never be drawn again.
    measureElement: (...measured) => measureElement(...measured) || ROW_PX,
    // The list measures all its rows anew whenever this is another function.
    getItemKey: useCallback((index: number) => rows.keyAt(index), [rows]),
    // The active row is drawn wherever the list is scrolled to, since the keyboard stands on it.
    rangeExtractor: (range) => {
      const shown = defaultRangeExtractor(range)
      if (active >= range.count || shown.includes(active)) return shown
      return active < (shown[0] ?? 0) ? [active, ...shown] : [...shown, active]
    },
  })

  function goTo(index: number): void {
    const row = rows.row(index)
    if (!row) return
    setActiveRow(row)
    virtualizer.scrollToIndex(index)
  }

  function goBy(step: 1 | -1, from = active): void {
    let index = from + step
    while (rows.row(index)?.type === 'end') index += step
    goTo(index)
  }

  function open(): void {
    const row = rows.row(active)
    if (row?.type === 'more') onPress(row)
    else if (row?.node.isContainer && row.type === 'value') {
      if (!row.isOpen) onOpen?.(row.node, true)
      else if (rows.row(active + 1)?.node.parent === row.node) goTo(active + 1)
    }
  }

  function close(): void {
    const row = rows.row(active)
    if (row?.type === 'value' && row.isOpen && onOpen) {
      onOpen(row.node, false)
      return
    }
    const holder = row?.type === 'more' ? row.node : row?.node.parent
    if (holder) goTo(rows.indexOf({ type: 'value', node: holder }))
  }

  const pageOfRows = () => Math.max(1, Math.floor((box.current?.clientHeight ?? 0) / ROW_PX) - 1)
  const KEYS: Readonly<Record<string, () => void>> = {
    ArrowDown: () => goBy(1),
    ArrowUp: () => goBy(-1),
    ArrowRight: open,
    ArrowLeft: close,
    Home: () => goTo(0),
    End: () => goBy(-1, rows.length),
    PageDown: () => goBy(-1, Math.min(rows.length, active + pageOfRows() + 1)),
    PageUp: () => goBy(1, Math.max(-1, active - pageOfRows() - 1)),
  }

  function pressKey(event: KeyboardEvent<HTMLElement>): void {
    const { key, target, currentTarget } = event
    if (event.ctrlKey || event.metaKey || event.altKey) return
    const row = rows.row(active)
    const isPress = (key === 'Enter' || key === ' ') && target === currentTarget
    const act = isPress && row ? () => onPress(row) : KEYS[key]
    if (!act) return
    event.preventDefault()
    // From a button of the row, the arrows lead back into the tree.
    if (!isPress) currentTarget.focus({ preventScroll: true })
    act()
  }

  return (
    <div
      ref={box}
      role="tree"
      aria-label={label}
      aria-activedescendant={rows.length > 0 ? `${id}${active}` : undefined}
      tabIndex={0}
      style={style}
      className={cn(
        'overflow-auto bg-background outline-none focus-visible:ring-2 focus-visible:ring-ring focus-visible:ring-inset',
        className,
      )}
      onKeyDown={pressKey}
      onFocus={() => setFocused(true)}
      onBlur={({ currentTarget, relatedTarget }) => setFocused(currentTarget.contains(relatedTarget))}
    >
      <div role="none" className="relative" style={{ height: virtualizer.getTotalSize() }}>
        {virtualizer.getVirtualItems().map(({ index, key, start }) => {
          const row = rows.row(index)
          if (!row) return null
          const isActive = index === active
          const place = { transform: `translateY(${start}px)` }
          const shared = {
            ref: virtualizer.measureElement,
            'data-index': index,
            style: place,
            className: cn(
              'group/row absolute start-0 top-0 w-full hover:bg-accent/50',
              isActive && isFocused && 'bg-accent',
            ),
          }
          if (row.type === 'end') {
            return (
              <div key={key} aria-hidden {...shared}>
                <DrawnRow row={row} isActive={false} drawRow={drawRow} />
              </div>
            )
          }
          const { node } = row
          const isMore = row.type === 'more'
          return (
            // biome-ignore lint/a11y/useKeyWithClickEvents: the tree takes the keys.
            // biome-ignore lint/a11y/useFocusableInteractive: the tree has the keyboard and says which row is active.
            <div
              key={key}
              {...shared}
              id={`${id}${index}`}
              role="treeitem"
              aria-level={node.depth + (isMore ? 2 : 1)}
              aria-posinset={(isMore ? row.shown : node.place) + 1}
              aria-setsize={isMore ? node.childCount : (node.parent?.childCount ?? 1)}
              aria-expanded={!isMore && node.isContainer ? row.isOpen : undefined}
              aria-selected={isSelected && !isMore ? isSelected(node) : undefined}
              aria-label={isMore ? undefined : nameOf(node)}
              onClick={() => setActiveRow(row)}
            >
              <DrawnRow row={row} isActive={isActive} drawRow={drawRow} />
            </div>
          )
        })}
      </div>
    </div>
  )
}
