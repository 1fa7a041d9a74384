/*
 * Lays out one list entry as a line: title, status badge and detail, then meta and action pushed
 * to the end. Each optional part is drawn only when isGiven accepts it, so a detail of 0 is shown
 * while false leaves no empty element behind. Meta and action share one trailing wrapper, which is
 * there as soon as either of them is.
 */
import { isGiven } from '@quendal/design-system/children'
import { StatusBadge, type StatusTone } from '@quendal/design-system/status-badge'
import type { ReactNode } from 'react'

interface EntryRowProps {
  title: ReactNode
  status?: ReactNode
  /**
   * Has an effect only together with a status, since without one no badge is drawn.
   */
  statusTone?: StatusTone
  detail?: ReactNode
  meta?: ReactNode
  action?: ReactNode
}

/** One entry of a list in a line, which wraps where there is too little room. */
export function EntryRow({ title, status, statusTone = 'neutral', detail, meta, action }: EntryRowProps) {
  return (
    <div data-orvek-entry-row="" className="flex flex-wrap items-center gap-x-3 gap-y-1 p-3 text-sm">
      <span data-slot="entry-row-title" className="wrap-anywhere min-w-[8ch] font-medium">
        {title}
      </span>
      {isGiven(status) && <StatusBadge size="sm" label={status} tone={statusTone} />}
      {isGiven(detail) && (
        <span data-slot="entry-row-detail" className="wrap-anywhere min-w-[12ch] flex-1 text-muted-foreground">
          {detail}
        </span>
      )}
      {(isGiven(meta) || isGiven(action)) && (
        <span data-slot="entry-row-trailing" className="ms-auto flex items-center gap-2">
          {isGiven(meta) && (
            <span data-slot="entry-row-meta" className="text-muted-foreground text-xs">
              {meta}
            </span>
          )}
          {isGiven(action) && <span data-slot="entry-row-action">{action}</span>}
        </span>
      )}
    </div>
  )
}
