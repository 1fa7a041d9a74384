// An item menu's content, as data.

import type { DataAttributes, Word } from '@quendal/design-system/attributes'
import type { ComponentType, ReactNode } from 'react'

export type MenuIcon = ComponentType<{ className?: string }>

interface Entry {
  /** Unique in its section. */
  readonly id: string
  readonly label: string
  readonly icon?: MenuIcon
  readonly iconClassName?: string
  /** The label's tip; where nothing hovers, a line below it. */
  readonly description?: string
  /** A line below the label. */
  readonly status?: ReactNode
  readonly badge?: ReactNode
  readonly disabled?: boolean
  /** Takes the status's place while the entry is disabled. */
  readonly disabledReason?: string
  readonly hidden?: boolean
  readonly dataAttributes?: DataAttributes
}

interface WithShortcut {
  /** Only shown. */
  readonly shortcut?: string
  /** One key that chooses the entry while the menu is open. */
  readonly shortcutKey?: string
}

interface CommandToast {
  readonly loading: string
  readonly success: string
  readonly error?: string | ((error: unknown) => string)
}

export interface CommandItem extends Entry, WithShortcut {
  readonly kind?: 'command'
  onSelect?(): unknown
  readonly tone?: Word<'default' | 'destructive'>
  /** For a notice that follows the promise which `onSelect` answers. */
  readonly toast?: CommandToast
  readonly href?: string
}

export interface CheckboxItem extends Entry, WithShortcut {
  readonly kind: 'checkbox'
  readonly checked: boolean
  onCheckedChange(checked: boolean): unknown
  readonly closes?: boolean
  readonly markAtEnd?: boolean
  readonly markBox?: boolean
  readonly markSwitch?: boolean
}

export interface LinkItem extends Entry {
  readonly kind: 'link'
  readonly href: string
  readonly target?: string
}

export interface SubmenuItem extends Entry {
  readonly kind: 'submenu'
  readonly sections: readonly MenuSection[]
  readonly search?: MenuSearch
  /** Drawn above the entries. */
  renderContent?(close: () => void): ReactNode
  /** A box on the submenu's row. */
  readonly check?: { readonly checked: boolean; onCheckedChange(checked: boolean): unknown; readonly label?: string }
  /** The row itself can be picked; its arrow opens the submenu. */
  readonly select?: { readonly checked: boolean; onSelect(): unknown }
}

export type MenuItem = CommandItem | CheckboxItem | LinkItem | SubmenuItem

export interface MenuSection {
  readonly id?: string
  readonly label?: string
  /** Further labels, below the section's own. */
  readonly notes?: readonly string[]
  readonly items: readonly MenuItem[]
}

export interface MenuSearch {
  readonly placeholder: string
  /** Replaces the narrowing by label. */
  find?(query: string): readonly MenuSection[]
}

export interface ItemMenuConfig {
  readonly sections: readonly MenuSection[]
  readonly header?: { readonly title?: string; readonly description?: string }
  readonly search?: MenuSearch
  readonly moreBelow?: 'glyph'
  readonly labels?: 'wrap'
  /** In pixels. */
  readonly boxHeight?: number
}

export type MenuConfig = ItemMenuConfig

export type Thunk<Value> = Value | (() => Value)

/** A thunk that may be called only once its code has loaded. */
interface LazyMenuPart<Value = unknown> {
  (): Value
  load(): Promise<unknown>
  ready(): boolean
}

export const isCommandItem = (item: MenuItem): item is CommandItem => (item.kind ?? 'command') === 'command'
export const isCheckboxItem = (item: MenuItem): item is CheckboxItem => item.kind === 'checkbox'
export const isLinkItem = (item: MenuItem): item is LinkItem => item.kind === 'link'
export const isSubmenuItem = (item: MenuItem): item is SubmenuItem => item.kind === 'submenu'
export const isDestructiveItem = (item: MenuItem): boolean => isCommandItem(item) && item.tone === 'destructive'

export const resolveThunk = <Value>(value: Thunk<Value>): Value =>
  typeof value === 'function' ? (value as () => Value)() : value

export const isLazyMenuPart = (value: unknown): value is LazyMenuPart =>
  typeof value === 'function' && ['load', 'ready'].every((name) => typeof Reflect.get(value, name) === 'function')

export const entriesOf = (sections: readonly MenuSection[]): MenuItem[] => sections.flatMap(({ items }) => items)

/** The sections as they are drawn, each with a key: without hidden entries, and without those left empty. */
export function shownSections(sections: readonly MenuSection[]) {
  return sections
    .map((section, index) => ({
      ...section,
      key: section.id ?? index,
      items: section.items.filter(({ hidden }) => !hidden),
    }))
    .filter(({ items, notes = [] }) => items.length + notes.length > 0)
}

export const secondaryLineOf = ({ disabled, disabledReason, status }: MenuItem): ReactNode =>
  (disabled && disabledReason) || status
