/*
 * Draws the bar of a JSON viewer: label and type words first, then a button for each group of
 * views, a note while there are edits, and the collapse button with the caller's children at the
 * end. It holds no state of its own. The view, the edits and the available views come from `ctx`,
 * and clicks go back through `ctx.pick`, `ctx.reset` and `onCollapse`, so a click shows once the
 * owner draws the bar with new values.
 */
import { cn } from '@quendal/design-system/cn'
import { useNextFocus } from '@quendal/design-system/next-focus'
import { ChevronDownGlyph, ChevronRightGlyph, RotateCcwGlyph } from '@quendal/icons/glyphs'
import { BLOCK_TYPE_LABEL_ATTR, useBlockTypeLabel } from '@quendal/rich-content/blocks/header/type-label'
import { useUnifiedBlocksOffInChat } from '@quendal/rich-content/contexts/unified-blocks'
import { type ReactNode, useRef } from 'react'
import { JsonIconButton, titleWithReason } from './bars'
import type { JsonViewContext } from './context'
import type { OrvekJsonProps } from './props'
import { JSON_VIEW_GROUPS, JSON_VIEWS, type JsonViewGroup, viewOfGroup } from './views'

interface JsonHeaderProps extends Pick<OrvekJsonProps, 'label' | 'leading' | 'blockType'> {
  ctx: JsonViewContext
  /** Whether edits wait to be applied. */
  isApplied: boolean
  isCollapsed: boolean
  /**
   * Gets the state that is wanted, not a toggle: a click while collapsed passes false.
   */
  onCollapse(collapsed: boolean): void
  className?: string
  children: ReactNode
}

export function JsonHeader({
  ctx,
  label,
  leading,
  blockType,
  isApplied,
  isCollapsed,
  onCollapse,
  className,
  children,
}: JsonHeaderProps) {
  const typeWords = useBlockTypeLabel(blockType)
  // The hook stands in the condition itself, so it runs on every drawing whatever the type words
  // are. An empty string drops both the type label and the `data-block-header` mark.
  const typeLabel = useUnifiedBlocksOffInChat() ? '' : typeWords
  return (
    <div
      data-block-header={typeLabel ? '' : undefined}
      className={cn(
        'flex min-h-7 shrink-0 flex-wrap items-center gap-0.5 px-1.5 text-footnote',
        !isCollapsed && 'border-border border-b',
        className,
      )}
    >
      {leading}
      {label && <span className="max-w-56 truncate px-0.5 font-medium">{label}</span>}
      {typeLabel && (
        <span {...{ [BLOCK_TYPE_LABEL_ATTR]: '' }} className="truncate px-0.5 text-muted-foreground">
          {typeLabel}
        </span>
      )}
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset is for a form. */}
      <div role="group" aria-label="JSON view" className="flex flex-wrap items-center gap-0.5">
        {JSON_VIEW_GROUPS.map((group) => (
          <GroupButton key={group.id} group={group} ctx={ctx} />
        ))}
      </div>
      {ctx.edited && <EditedNote isApplied={isApplied} onReset={ctx.reset} />}
      <span className="ms-auto flex items-center gap-0.5">
        <JsonIconButton
          Icon={isCollapsed ? ChevronRightGlyph : ChevronDownGlyph}
          title={isCollapsed ? 'Expand' : 'Collapse'}
          aria-expanded={!isCollapsed}
          onClick={() => onCollapse(!isCollapsed)}
        />
        {children}
      </span>
    </div>
  )
}

/**
 * Mounted only while `ctx.edited` holds, so Reset takes away the very button that was pressed.
 * `isApplied` changes the words alone: the same reset runs in both cases.
 */
function EditedNote({ isApplied, onReset }: Pick<JsonHeaderProps, 'isApplied'> & { onReset(): void }) {
  const row = useRef<HTMLSpanElement>(null)
  // The selector matches the role that JsonHeader gives its row of view buttons, so the two have
  // to change together.
  useNextFocus(row, '[role="group"]')
  return (
    <span ref={row} className="flex min-w-0 items-center gap-0.5">
      <span
        data-orvek-json-edited=""
        className="truncate px-1 text-warning-ink"
        title={isApplied ? 'Apply saves it; Reset drops it' : 'Your changes stay in this box until you reset or leave'}
      >
        {isApplied ? 'Not applied' : 'Your edited copy'}
      </span>
      <JsonIconButton Icon={RotateCcwGlyph} title="Reset to the original" onClick={onReset} />
    </span>
  )
}

/**
 * One button stands for several views. With no target it is disabled, and its tooltip adds the
 * reason kept for the group's first view.
 */
function GroupButton({ group, ctx }: { group: JsonViewGroup; ctx: JsonViewContext }) {
  const target = viewOfGroup(group, ctx.available)
  // Any view of the group counts, so the button stays pressed when the shown view is another one
  // than `target`.
  const isShown = group.views.includes(ctx.view)
  return (
    <JsonIconButton
      Icon={group.Icon}
      title={group.title}
      // The reason only shows as the tooltip. The button is still named by the title.
      {...(target === undefined && { title: titleWithReason(group.title, JSON_VIEWS[group.views[0]].reason) })}
      aria-label={group.title}
      data-json-group={group.id}
      pressed={isShown}
      disabled={target === undefined}
      onClick={() => {
        // A click on a pressed group does nothing, or it would move the person from the group's
        // other view to `target`.
        if (target !== undefined && !isShown) ctx.pick(target)
      }}
    />
  )
}
