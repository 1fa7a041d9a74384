import { Checkbox } from '@quendal/design-system/checkbox'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import {
  DeferredDropdownMenu,
  DeferredDropdownMenuContent,
  DeferredDropdownMenuItem,
  DeferredDropdownMenuSeparator,
  DeferredDropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu/deferred'
import { EllipsisGlyph, RotateCcwGlyph } from '@quendal/icons/glyphs'
import { RichContent } from '@quendal/rich-content/rich-content/rich-content'
import { RichContentInline } from '@quendal/rich-content/rich-content/rich-content-inline'
import { Fragment, useId } from 'react'
import { GuideHeading } from '../guide/frame'
import type { ChecklistItem } from './checklist'
import { type CheckboxState, isArchived, isTicked } from './marks'
import { type RowActionId, rowActions } from './row-actions'

interface RowsProps {
  /** The others wait until the person wants to see more. */
  drawn: ReadonlySet<ChecklistItem>
  marks: CheckboxState
  hidesCompleted: boolean
  showsArchived: boolean
  /** There is little room. */
  isNarrow: boolean
  onTick(item: ChecklistItem): void
  onAction(action: RowActionId, item: ChecklistItem): void
}

/** The rows of a list with all that stands below them. A hidden row hides that, too. */
export function TaskRows({ items, ...rows }: RowsProps & { items: readonly ChecklistItem[] }) {
  const { drawn, marks, hidesCompleted, showsArchived } = rows
  const isWanted = (item: ChecklistItem) =>
    isArchived(item, marks) ? showsArchived : !(hidesCompleted && isTicked(item, marks))
  const shown = items.filter((item) => drawn.has(item) && isWanted(item))
  // The only section has given its name to the whole list.
  const namesSections = items.filter(({ type }) => type === 'section').length > 1
  return (
    <ul className="flex min-w-0 flex-col">
      {shown.map((item) => (
        <li key={item.id} className={cn('min-w-0', item.type === 'section' && 'not-first:pt-3')}>
          {item.type === 'text' && <RichContent level="standard" source={item.title} />}
          {(item.type === 'task' || item.type === 'subtask') && <TaskRow item={item} {...rows} />}
          {item.type === 'section' && namesSections && (
            <GuideHeading>
              <RichContentInline source={item.title.replace(/^#+\s*/, '')} />
            </GuideHeading>
          )}
          {item.children.length > 0 && (
            <div className={cn(item.type !== 'section' && (rows.isNarrow ? 'ps-5' : 'ps-8'))}>
              <TaskRows items={item.children} {...rows} />
            </div>
          )}
        </li>
      ))}
    </ul>
  )
}

function TaskRow({ item, marks, onTick, onAction }: RowsProps & { item: ChecklistItem }) {
  const boxId = useId()
  const titleId = useId()
  const isAway = isArchived(item, marks)
  const isDone = isTicked(item, marks)
  return (
    <div
      data-task-id={item.id}
      data-task-archived={isAway ? '' : undefined}
      className="group flex min-w-0 items-start gap-2 rounded-md px-1 py-1 hover:bg-muted"
    >
      <Checkbox id={boxId} className="mt-0.75" checked={isDone} onCheckedChange={() => onTick(item)} />
      <label
        id={titleId}
        htmlFor={boxId}
        className={cn(
          'min-w-0 flex-1 py-0.5 text-callout [overflow-wrap:anywhere]',
          item.bold && 'font-medium',
          (isDone || isAway) && 'text-muted-foreground line-through',
        )}
      >
        <RichContentInline source={item.title} />
      </label>
      {isAway ? (
        <Button
          variant="quiet"
          icon={<RotateCcwGlyph />}
          aria-describedby={titleId}
          onClick={() => onAction('restore', item)}
        >
          Restore
        </Button>
      ) : (
        <RowMenu item={item} titleId={titleId} onAction={onAction} />
      )}
    </div>
  )
}

interface RowMenuProps extends Pick<RowsProps, 'onAction'> {
  item: ChecklistItem
  titleId: string
}

function RowMenu({ item, titleId, onAction }: RowMenuProps) {
  return (
    <DeferredDropdownMenu>
      <DeferredDropdownMenuTrigger asChild>
        <Button
          variant="quiet"
          placement="reveal-glyph"
          icon={<EllipsisGlyph />}
          aria-label="Actions"
          aria-describedby={titleId}
          title="Actions"
        />
      </DeferredDropdownMenuTrigger>
      <DeferredDropdownMenuContent align="end">
        {rowActions(item, false).map((actions, part) => (
          <Fragment key={actions[0]?.id}>
            {part > 0 && <DeferredDropdownMenuSeparator />}
            {actions.map(({ id, label, icon: Icon }) => (
              <DeferredDropdownMenuItem key={id} onSelect={() => onAction(id, item)}>
                <Icon />
                {label}
              </DeferredDropdownMenuItem>
            ))}
          </Fragment>
        ))}
      </DeferredDropdownMenuContent>
    </DeferredDropdownMenu>
  )
}
