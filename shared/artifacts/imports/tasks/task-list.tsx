import { Checkbox } from '@quendal/design-system/checkbox'
import { cn } from '@quendal/design-system/cn'
import { countedNoun } from '@quendal/kit/format'
import { RichContentInline } from '@quendal/rich-content/rich-content/rich-content-inline'
import type { LeftOut, TaskTreeItem } from './task-tree'

interface TaskListProps {
  items: readonly TaskTreeItem[]
  leftOut: LeftOut
  /** The items that an earlier import has made into tasks. */
  made: { has(id: string): boolean }
  isDone(item: TaskTreeItem): boolean
  onToggle(item: TaskTreeItem): void
}

/** The items that can be imported. The person chooses among them. */
export function TaskList(props: TaskListProps) {
  return (
    <ul className="flex flex-col gap-2">
      {props.items.map((item) => (
        <li key={item.id} className="flex flex-col gap-2">
          {item.type === 'section' ? (
            <h3 className="wrap-anywhere font-semibold text-callout">
              <RichContentInline source={item.title} links="text" />
            </h3>
          ) : (
            <TaskChoice {...props} item={item} />
          )}
          {item.children && item.children.length > 0 && (
            <div className="ps-6">
              <TaskList {...props} items={item.children} />
            </div>
          )}
        </li>
      ))}
    </ul>
  )
}

function TaskChoice({ item, leftOut, made, isDone, onToggle }: TaskListProps & { item: TaskTreeItem }) {
  const { id, title, bold, children = [] } = item
  const isMade = made.has(id)
  const domId = `import-${id}`
  return (
    <div className="flex items-start gap-2 text-callout">
      <Checkbox
        id={domId}
        className="mt-px"
        checked={isMade || !leftOut.has(id)}
        disabled={isMade}
        onCheckedChange={() => onToggle(item)}
      />
      <label
        htmlFor={domId}
        className={cn(
          'wrap-anywhere min-w-0',
          bold && 'font-semibold',
          isDone(item) && 'text-label-secondary line-through',
        )}
      >
        <RichContentInline source={title} links="text" />
      </label>
      {children.length > 0 && (
        <span className="shrink-0 text-label-secondary">({countedNoun(children.length, 'subtask')})</span>
      )}
      {isMade && <span className="shrink-0 text-label-secondary">Imported</span>}
    </div>
  )
}
