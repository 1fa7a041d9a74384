import { useDraggable } from '@dnd-kit/core'
import { cn } from '@quendal/design-system/cn'
import { Button, type ButtonProps } from '@quendal/design-system/control-button'
import { agentHintAttributes } from '@quendal/design-system/tooltip/agent-hint'
import { ArrowDownGlyph, ArrowUpDownGlyph, ArrowUpGlyph } from '@quendal/icons/glyphs'
import { type PointerEvent, useId } from 'react'
import { hasEnglishCapitals } from '../../rules/columns/english-capitals'
import type { ColumnHeaderProps } from './header-props'

interface HeaderButtonProps extends ButtonProps {
  /** The id of the element that says how the header is dragged. */
  dragDescribedBy?: string
}

/** A label that can be pressed. */
export function HeaderButton({ dragDescribedBy, 'aria-describedby': own, className, ...props }: HeaderButtonProps) {
  return (
    <Button
      variant="quiet"
      placement="column-head"
      aria-describedby={[own, dragDescribedBy].filter(Boolean).join(' ') || undefined}
      className={cn('min-w-0', className)}
      {...props}
    />
  )
}

type Draggable = Pick<ColumnHeaderProps, 'reorderColumn' | 'labelText' | 'helpText'>

/** Makes the label the handle of its column. Keys don't drag: Enter and Space sort, and the column manager moves. */
export function useHeaderDrag({ reorderColumn, labelText, helpText }: Draggable) {
  const description = useId()
  const { setNodeRef, listeners } = useDraggable({
    id: `orvek-column-header:${reorderColumn?.id ?? `inactive:${labelText || 'column'}`}`,
    data: { orvekDragKind: 'column-header', columnId: reorderColumn?.id },
    disabled: !reorderColumn,
  })
  if (!reorderColumn) return { ref: setNodeRef }
  return {
    ref: setNodeRef,
    onPointerDown: (event: PointerEvent) => void listeners?.onPointerDown?.(event),
    hint: helpText || `Drag to reorder ${reorderColumn.label || labelText || 'column'}.`,
    describedBy: description,
    description: (
      <span id={description} hidden>
        Drag this column label to reorder it.
      </span>
    ),
  }
}

export function LabelText({
  label,
  plainLabel,
  labelLines,
}: Pick<ColumnHeaderProps, 'label' | 'plainLabel' | 'labelLines'>) {
  return (
    <span
      data-orvek-header-label=""
      dir="auto"
      className={cn(
        'min-w-0',
        labelLines === 2 ? 'wrap-anywhere line-clamp-2 whitespace-normal text-start' : 'truncate',
        !plainLabel && 'text-caption tracking-wide',
        !plainLabel && hasEnglishCapitals() && 'uppercase',
      )}
    >
      {label}
    </span>
  )
}

const SORT_GLYPHS = { asc: ArrowUpGlyph, desc: ArrowDownGlyph }

/** Tools that say nothing yet show while their header is pointed at, or the keyboard is in the head of the table. */
export const IDLE_TOOL_CLASS =
  'opacity-(--row-holds-focus,0) group-hover/header:opacity-100 aria-expanded:opacity-100 pointer-coarse:opacity-100'

function SortMark({ isSorted, sortDirection = 'asc', sortRank }: ColumnHeaderProps) {
  const Glyph = isSorted ? SORT_GLYPHS[sortDirection] : ArrowUpDownGlyph
  return (
    <>
      <Glyph
        aria-hidden
        data-orvek-table-header-tool="sort"
        data-orvek-tool-state={isSorted ? 'active' : 'idle'}
        className={cn(!isSorted && IDLE_TOOL_CLASS)}
      />
      {isSorted && sortRank !== undefined && (
        <span data-orvek-sort-rank={sortRank} className="text-caption tabular-nums">
          {sortRank}
        </span>
      )}
    </>
  )
}

/** The label of a header, which sorts, drags or only names. */
export function HeaderLabel(props: ColumnHeaderProps) {
  const { align, sortable, isSorted, sortScope, labelSorts = true, onHeaderSortClick, helpText, labelText } = props
  const drag = useHeaderDrag(props)
  const scopeId = useId()
  const scope = isSorted ? sortScope : undefined
  const ownTip = helpText || labelText
  const shared = {
    ref: drag.ref,
    onPointerDown: drag.onPointerDown,
    className: cn('min-w-0', align === 'right' && 'flex-row-reverse'),
    ...agentHintAttributes(helpText?.replace(/\s+/g, ' ').trim()),
  }
  if (sortable && labelSorts) {
    return (
      <>
        <HeaderButton
          {...shared}
          data-orvek-table-local-sort-scope={scope && ''}
          aria-describedby={scope && scopeId}
          dragDescribedBy={drag.describedBy}
          title={scope ?? drag.hint ?? ownTip ?? 'Sort column'}
          takesEveryPress
          onClick={(event) => onHeaderSortClick?.(event)}
        >
          <LabelText {...props} />
          <SortMark {...props} />
        </HeaderButton>
        {drag.description}
        {scope && (
          <span id={scopeId} hidden>
            {scope}
          </span>
        )}
      </>
    )
  }
  if (drag.describedBy) {
    return (
      <>
        <HeaderButton {...shared} dragDescribedBy={drag.describedBy} title={drag.hint}>
          <LabelText {...props} />
          {sortable && <SortMark {...props} />}
        </HeaderButton>
        {drag.description}
      </>
    )
  }
  return (
    <span
      {...shared}
      title={ownTip}
      className={cn('inline-flex items-center gap-1 px-1.5 font-semibold text-footnote', shared.className)}
    >
      <LabelText {...props} />
      {sortable && <SortMark {...props} />}
    </span>
  )
}
