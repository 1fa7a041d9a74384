/*
 * Holds the class names and data attributes by which the menu look is styled, so that panels and
 * rows built on different primitives carry the same marks. Rows get their class from a tone, and
 * panels get a set of props to spread.
 */
import { knownWord, type Word } from '@quendal/design-system/attributes'

/** The vocabulary of `menu-look.css`. Other code finds rows by these classes. */
export const MENU_LOOK_CLASSES = {
  panel: 'cm-menu',
  item: 'cm-item',
  iconSlot: 'cm-icon-slot',
  icon: 'cm-icon',
  text: 'cm-text',
  label: 'cm-label',
  hint: 'cm-hint',
  current: 'cm-current',
  chevron: 'cm-chevron',
  search: 'cm-search',
  searchIcon: 'cm-search-icon',
  rowDisclosure: 'cm-row-disclosure',
  trail: 'cm-trail',
  badge: 'cm-badge',
  shortcut: 'cm-shortcut',
  control: 'cm-control',
  divider: 'cm-divider',
  foot: 'cm-foot',
  sectionLabel: 'cm-section-label',
  header: 'cm-header',
  headerMark: 'cm-header-mark',
  headerText: 'cm-header-text',
  headerTitle: 'cm-header-title',
  headerSubtitle: 'cm-header-subtitle',
  danger: 'cm-danger',
  dimmed: 'cm-dimmed',
  box: 'cm-box',
} as const

export interface RowTone {
  destructive?: boolean
  dimmed?: boolean
}

/**
 * The base class comes first and false parts drop out: a destructive row gives "cm-item
 * cm-danger", and a call without a tone gives "cm-item".
 */
export function menuLookItemClass({ destructive, dimmed }: RowTone = {}): string {
  const { item, danger, dimmed: dim } = MENU_LOOK_CLASSES
  return [item, destructive && danger, dimmed && dim].filter(Boolean).join(' ')
}

/**
 * A size that knownWord doesn't accept falls back to "standard", while density is passed on as
 * given and defaults only when undefined.
 */
export interface PanelLook {
  size?: Word<'standard' | 'large'>
  density?: Word<'comfortable' | 'compact'>
}

/** What every panel of the look carries. Its class replaces the caller's. */
export const panelMarks = (family: 'dropdown' | 'context' | 'panel', { size, density = 'comfortable' }: PanelLook) => ({
  'data-menu-look': '',
  'data-menu-family': family,
  'data-size': knownWord({ standard: true, large: true }, size) ?? 'standard',
  'data-density': density,
  className: MENU_LOOK_CLASSES.panel,
})
