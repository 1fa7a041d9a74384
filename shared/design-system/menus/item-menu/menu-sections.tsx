import { isKeyboardFocus } from '@quendal/design-system/input-mode/keyboard-focus'
import { safeHref } from '@quendal/design-system/links/safe-href'
import type { MenuLookContextSubContent } from '@quendal/design-system/menu-look/context'
import type { makeMenuLookParts } from '@quendal/design-system/menu-look/make-parts'
import { DIALOG_AROUND_MENU } from '@quendal/design-system/menu-parts/menu-panel'
import { ItemMenuPanelLayer, tabIntoDrawnContent } from '@quendal/design-system/menu-search/panel-layer'
import { SearchedRows } from '@quendal/design-system/menu-search/searched-rows'
import { isImeKey } from '@quendal/kit/keys'
import {
  type ComponentProps,
  type ComponentType,
  Fragment,
  type ReactNode,
  type SyntheticEvent,
  useRef,
  useState,
} from 'react'
import { isInBrivelPanel, keepOpenForBrivel } from './brivel'
import {
  type CommandItem,
  type ItemMenuConfig,
  isDestructiveItem,
  type MenuItem,
  type MenuSection,
  type SubmenuItem,
  shownSections,
} from './entries'
import { entryRow } from './entry-row'
import { runEntryAction, runMenuToggle } from './run-entries'

/** The look's parts over the dropdown or the context menu. */
export interface LookFamily extends ReturnType<typeof makeMenuLookParts> {
  Sub: ComponentType<{ children?: ReactNode }>
  SubContent: ComponentType<ComponentProps<typeof MenuLookContextSubContent>>
}

/** What the rows of one open menu are drawn with, and what they can do to it. */
export interface DrawnMenu {
  readonly parts: LookFamily
  close(): void
  reportChoice(): void
  runCommand(entry: CommandItem): void
}

export function MenuHeader({ header, menu }: Pick<ItemMenuConfig, 'header'> & { menu: DrawnMenu }) {
  return header?.title ? <menu.parts.Label description={header.description}>{header.title}</menu.parts.Label> : null
}

interface MenuSectionsProps {
  sections: readonly MenuSection[]
  menu: DrawnMenu
  /** The panel is a dialog then. */
  besideFields: boolean
}

export function MenuSections({ sections, menu, besideFields }: MenuSectionsProps) {
  const { Label, Separator } = menu.parts
  const rows = shownSections(sections).map(({ key, label, notes = [], items }, index) => (
    <Fragment key={key}>
      {index > 0 && <Separator />}
      {label && <Label>{label}</Label>}
      {[...new Set(notes)].map((note) => (
        <Label key={note}>{note}</Label>
      ))}
      {items.map((entry) => (
        <MenuEntry key={entry.id} entry={entry} menu={menu} />
      ))}
    </Fragment>
  ))
  return besideFields && rows.length > 0 ? <div role="menu">{rows}</div> : rows
}

function MenuEntry({ entry, menu }: { entry: MenuItem; menu: DrawnMenu }) {
  const { Item, CheckboxItem } = menu.parts
  // The label alone: typeahead would also read the secondary line.
  const row = { ...entryRow(entry), disabled: entry.disabled, textValue: entry.label }
  switch (entry.kind) {
    case 'submenu':
      return <Submenu entry={entry} menu={menu} />
    case 'checkbox': {
      const { checked, markAtEnd, markBox, markSwitch, closes } = entry
      return (
        <CheckboxItem
          {...row}
          {...{ checked, markAtEnd, markBox, markSwitch }}
          onSelect={(event) => (closes ? menu.reportChoice() : event.preventDefault())}
          onCheckedChange={(next) => runMenuToggle(entry, next)}
        />
      )
    }
    case 'link': {
      const disabled = entry.disabled || !safeHref(entry.href)
      return (
        <Item
          {...row}
          disabled={disabled}
          href={entry.href}
          target={entry.target}
          linkProps={{ onClick: menu.reportChoice }}
        />
      )
    }
    default: {
      const choose = () => {
        menu.runCommand(entry)
        menu.reportChoice()
      }
      // Without an action of its own, a command with an address is left to the browser.
      const choice =
        entry.href && !entry.onSelect ? { linkProps: { onClick: menu.reportChoice } } : { onSelect: choose }
      return <Item {...row} {...choice} destructive={isDestructiveItem(entry)} href={entry.href} />
    }
  }
}

function Submenu({ entry, menu }: { entry: SubmenuItem; menu: DrawnMenu }) {
  const { Sub, SubTrigger, SubContent } = menu.parts
  const { label, check, select, disabled, renderContent } = entry
  const hasFields = Boolean(renderContent || entry.search)
  const panel = useRef<HTMLDivElement>(null)

  function pick(event: SyntheticEvent) {
    if (!select || disabled) return
    event.preventDefault()
    runEntryAction(label, () => select.onSelect())
    menu.close()
    menu.reportChoice()
  }

  return (
    <Sub>
      <SubTrigger
        {...entryRow(entry)}
        textValue={label}
        disabled={disabled}
        picked={select?.checked}
        check={check && { ...check, onCheckedChange: (checked) => runMenuToggle({ ...check, label }, checked) }}
        // The chevron opens: a finger has no other way into a submenu whose row can be picked.
        onClick={(event) => (event.target as Element).closest('.cm-chevron') || pick(event)}
        onKeyDown={(event) => {
          if ((event.key === 'Enter' || event.key === ' ') && !event.defaultPrevented && !isImeKey(event)) pick(event)
          if (!event.shiftKey) tabIntoDrawnContent(event, panel.current)
        }}
        onPointerLeave={(event) => isInBrivelPanel(event.relatedTarget) && event.preventDefault()}
      />
      <SubContent
        ref={panel}
        {...(hasFields && DIALOG_AROUND_MENU)}
        fit={renderContent ? 'content' : 'menu'}
        onFocusOutside={keepOpenForBrivel}
        onPointerDownOutside={keepOpenForBrivel}
        onKeyDown={(event) => tabIntoDrawnContent(event, event.currentTarget)}
      >
        <SubmenuContent entry={entry} menu={menu} />
      </SubContent>
    </Sub>
  )
}

/** A component of its own, so that `renderContent` and `find` run only while the submenu is open. */
function SubmenuContent({ entry: { renderContent, sections, search }, menu }: { entry: SubmenuItem; menu: DrawnMenu }) {
  // A mouse that only passes over the row must not leave the keyboard in a field: the rows would stop following it.
  const [autoFocus] = useState(() => isKeyboardFocus() || ('when-typing' as const))
  return (
    <>
      {renderContent && <ItemMenuPanelLayer>{renderContent(menu.close)}</ItemMenuPanelLayer>}
      {renderContent && shownSections(sections).length > 0 && <menu.parts.Separator />}
      <SearchedRows search={search} sections={sections} autoFocus={autoFocus}>
        {(found) => <MenuSections sections={found} menu={menu} besideFields={Boolean(renderContent || search)} />}
      </SearchedRows>
    </>
  )
}
