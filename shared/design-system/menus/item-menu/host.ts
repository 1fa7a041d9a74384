import { sharedContext } from '@quendal/kit/shared-context'
import type { ComponentType, ReactElement } from 'react'
import type { ItemMenuConfig, Thunk } from './entries'

export interface ItemContextMenuProps {
  /** A function is called only while the menu is open. */
  config: Thunk<ItemMenuConfig>
  /** The region. */
  children: ReactElement
  enabled?: boolean
  /** Lets one menu serve many rows: given the element under the press, it may answer that row's config. */
  resolveItemOnOpen?(element: Element | null): { config: Thunk<ItemMenuConfig> } | null | undefined
  onOpenChange?(open: boolean): void
  onCloseAutoFocus?(event: Event): void
}

export type ToastPromise = (
  work: Promise<unknown>,
  texts: { loading: string; success: string; error(reason: unknown): string },
) => unknown

/** What the application may put in the place of the built-in notices and context menu. */
export interface ItemMenuHost {
  toastPromise?: ToastPromise
  ContextMenu?: ComponentType<ItemContextMenuProps>
  /** Whether `ContextMenu` takes these props; without it, it takes all. */
  handles?(props: ItemContextMenuProps): boolean
}

export const ItemMenuHostContext = sharedContext<ItemMenuHost | null>('@quendal/design-system/item-menu-host', null)
