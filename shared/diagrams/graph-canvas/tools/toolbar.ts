import type { ReactNode } from 'react'

export interface ToolbarGroup {
  readonly id: string
  readonly label: string
  readonly items: readonly ToolbarItem[]
}

/** A tool, or a menu of tools. */
export interface ToolbarItem {
  readonly id: string
  readonly label: string
  readonly icon?: ReactNode
  readonly kind?: 'menu'
  /** What a menu holds. */
  readonly sections?: readonly ToolbarSection[]
  readonly tooltip?: string
  /** Stays in the row where there is little room. */
  readonly pin?: boolean
  /** Set for what is switched on and off. */
  readonly pressed?: boolean
  readonly disabled?: boolean
  readonly disabledReason?: string
  readonly tone?: 'primary'
  readonly hidden?: boolean
  onSelect?(): void
  /** Runs when the tool is pressed while it is disabled. */
  onInertPress?(): void
}

export interface ToolbarSection {
  readonly label?: string
  readonly rows: readonly ToolbarRow[]
}

interface RowLook {
  readonly id: string
  readonly label: string
  readonly icon?: ReactNode
  readonly hint?: string
  readonly disabled?: boolean
}

export type ToolbarRow = RowLook &
  (
    | { readonly kind: 'action'; onSelect(): void }
    | { readonly kind: 'choice'; readonly checked: boolean; onSelect(): void }
    | { readonly kind: 'toggle'; readonly checked: boolean; onChange(isOn: boolean): void }
  )
