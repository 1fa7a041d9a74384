/*
 * Holds what the strip shares with its tabs: the selection, the drag and the callbacks that change
 * them. The attribute marks a tab in the DOM, and its selector finds it again.
 */
import { sharedContext } from '@quendal/kit/shared-context'

export const TAB_ATTR = 'data-orvek-document-tab'
export const TAB = `[${TAB_ATTR}]`

export interface DropTarget {
  readonly value: string
  readonly side: 'before' | 'after'
}

export interface Strip {
  readonly selected: string | null
  /** The tab that Tab leads to. */
  readonly tabStop: string | undefined
  readonly dragged: string | undefined
  readonly target: DropTarget | undefined
  readonly reorders: boolean
  select(value: string): void
  /**
   * Undefined when the page gave no way to close tabs.
   */
  close: ((value: string) => void) | undefined
  startDrag(value: string): void
  aim(target: DropTarget | undefined): void
  drop(value: string, target: DropTarget | undefined): void
  endDrag(): void
}

export const StripContext = sharedContext<Strip | null>('@quendal/design-system/document-tabs', null)
