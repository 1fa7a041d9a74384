/*
 * Draws the context menu of a canvas with the design system's item menu. On opening, the pressed
 * element is resolved into sections and a heading, and `graphMenuConfig` turns both into the
 * header, sections and items that the item menu takes. `itemOf` maps an entry by its kind and
 * calls itself for the entries of a submenu. Separators have no counterpart there, so a list of
 * entries is split at each one, at the top level as within submenus.
 */
import {
  ItemContextMenu,
  type ItemMenuConfig,
  type MenuSection as ItemSection,
  type MenuItem,
} from '@quendal/design-system/item-menu'
import type { ComponentProps, ReactNode } from 'react'
import type { GraphMenu, MenuEntry, MenuHeading, MenuSection } from './menu'

/** The context menu of canvases, as the design system draws menus. */
export function GraphContextMenu({ resolveSections, headingOf, label, children }: ComponentProps<GraphMenu>) {
  return (
    <ItemContextMenu
      config={NO_ENTRIES}
      resolveItemOnOpen={(element) =>
        element && { config: graphMenuConfig(resolveSections(element), headingOf(element) ?? { label, text: '' }) }
      }
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: It only keeps the menu away from what has none. */}
      <div
        className="size-full"
        onContextMenu={(event) => {
          // Bubbling reaches this element before the handlers further out, so preventing the
          // default here comes in time.
          if (resolveSections(event.target as Element).length === 0) event.preventDefault()
        }}
      >
        {children}
      </div>
    </ItemContextMenu>
  )
}

const NO_ENTRIES: ItemMenuConfig = { sections: [] }

function graphMenuConfig(sections: readonly MenuSection[], { label, text }: MenuHeading): ItemMenuConfig {
  return {
    header: text ? { title: text, description: label } : undefined,
    sections: sections.flatMap(({ id, label: title, items }) =>
      splitAtSeparators(items).map((part, index): ItemSection => {
        // A section `a` with x, a separator and y becomes `a:0` with the title and `a:1` without
        // it, so the title shows once. The index counts parts that have entries, so a leading
        // separator doesn't cost the section its title.
        return { id: `${id}:${index}`, label: index === 0 ? title : undefined, items: part.map(itemOf) }
      }),
    ),
  }
}

type Choice = Exclude<MenuEntry, { readonly kind: 'separator' }>

/** An item menu draws a line between its sections, and none within. */
function splitAtSeparators(entries: readonly MenuEntry[]): readonly (readonly Choice[])[] {
  const parts: Choice[][] = [[]]
  for (const entry of entries) {
    if (entry.kind === 'separator') parts.push([])
    else parts.at(-1)?.push(entry)
  }
  // Separators at an end or side by side leave empty parts, which would show as blank sections:
  // separator, x, separator, separator, y gives [x] and [y].
  return parts.filter((part) => part.length > 0)
}

const iconOf = (icon: ReactNode) => (icon ? () => icon : undefined)

function itemOf(entry: Choice): MenuItem {
  const { id, label } = entry
  const look = { id, label, icon: iconOf(entry.icon) }
  switch (entry.kind) {
    case 'item':
      return {
        ...look,
        shortcut: entry.hint,
        disabled: entry.disabled,
        disabledReason: entry.disabledReason,
        tone: entry.destructive ? 'destructive' : undefined,
        onSelect: () => entry.onSelect(),
      }
    case 'link':
      return { ...look, kind: 'link', href: entry.href, target: entry.target }
    case 'checkbox':
      return { ...look, kind: 'checkbox', checked: entry.checked, onCheckedChange: (on) => entry.onCheckedChange(on) }
    case 'submenu':
      return {
        ...look,
        kind: 'submenu',
        sections: splitAtSeparators(entry.items).map((part) => ({ items: part.map(itemOf) })),
      }
  }
}
