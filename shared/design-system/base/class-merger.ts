import { extendTailwindMerge } from 'tailwind-merge'
import type { ClassMerger } from './cn'

/** The names that `tokens.css` adds to each scale. Without them `text-body` would pass for a colour. */
export const TOKEN_GROUPS = {
  spacing: [
    'control-sm',
    'control',
    'control-lg',
    'control-xl',
    'row-compact',
    'sidebar-row',
    'sidebar-row-tall',
    'row-table',
    'table-header',
    'navigator-item',
    'row',
    'row-tall',
    'toolbar',
    'icon-sm',
    'icon',
    'icon-lg',
    'icon-xl',
  ],
  radius: ['control', 'tile', 'group', 'panel'],
  container: ['form', 'page', 'wide'],
  text: [
    'title-large',
    'title-1',
    'title-2',
    'title-3',
    'headline',
    'body',
    'callout',
    'subheadline',
    'footnote',
    'caption',
    'caption-2',
    'code',
    'table-header',
  ],
  shadow: ['control', 'raised', 'popover', 'input'],
} as const

/** The merger of every page. It stands apart from `cn` because its tables are large, and builds them on first use. */
export const mergeClasses: ClassMerger = extendTailwindMerge({ extend: { theme: TOKEN_GROUPS } })
