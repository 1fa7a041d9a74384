import type { Point } from '@quendal/diagrams/layouts/graph'
import type { Edge, Node } from '@xyflow/react'
import type { ComponentType, ReactElement, ReactNode } from 'react'

/** What a right press on a canvas means. */
export type MenuTarget =
  | { readonly kind: 'node'; readonly node: Node }
  | { readonly kind: 'frame'; readonly node: Node }
  | { readonly kind: 'edge'; readonly edge: Edge }
  | { readonly kind: 'canvas'; readonly at?: Point }

interface EntryLook {
  readonly id: string
  readonly label: string
  readonly icon?: ReactNode
}

export type MenuEntry =
  | (EntryLook & {
      readonly kind: 'item'
      readonly hint?: string
      readonly disabled?: boolean
      readonly disabledReason?: string
      readonly destructive?: boolean
      onSelect(): void
    })
  | (EntryLook & { readonly kind: 'link'; readonly href: string; readonly target: '_blank' })
  | { readonly kind: 'separator'; readonly id: string }
  | (EntryLook & { readonly kind: 'submenu'; readonly items: readonly MenuEntry[] })
  | (EntryLook & { readonly kind: 'checkbox'; readonly checked: boolean; onCheckedChange(isChecked: boolean): void })

export interface MenuSection {
  readonly id: string
  readonly label?: string
  readonly primary?: boolean
  readonly items: readonly MenuEntry[]
}

export interface MenuHeading {
  readonly label: string
  readonly text: string
}

/** The host's context menu. It opens on a right press within its child. */
export type GraphMenu = ComponentType<{
  readonly label: string
  /** Nothing for what has no menu of its own, such as the tools. */
  resolveSections(element: Element): readonly MenuSection[]
  headingOf(element: Element): MenuHeading | undefined
  readonly children: ReactElement
}>

declare module '@quendal/rich-content/store' {
  interface HostCapabilities {
    graphMenu: GraphMenu
  }
}

export type AlignOperation = 'left' | 'center' | 'right' | 'top' | 'middle' | 'bottom'
export type DistributeOperation = 'horizontal' | 'vertical'
type LineUpOperation = { readonly align: AlignOperation } | { readonly distribute: DistributeOperation }

/** What the host can do with a box or line. What is left out isn't offered. */
export interface GraphVerbs {
  lineUp?(operation: LineUpOperation, nodes: readonly Node[]): void
  renameNode?(node: Node): void
  duplicateNode?(node: Node): void
  removeNode?(node: Node): void
  removeEdge?(edge: Edge): void
  addNote?(at: Point): void
  addFrame?(at: Point): void
}

/** What the canvas's menus and keys know of the host. */
export interface GraphDetails {
  openDetails?(node: Node): void
  readonly verbs?: GraphVerbs
  nameOf?(node: Node): string | undefined
  kindOf?(node: Node): string | undefined
  addressOf?(node: Node): string | undefined
  contextItems?(target: MenuTarget): readonly MenuSection[]
}
