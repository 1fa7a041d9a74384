/*
 * Turns toolbar data into the contents of dropdown menus, on two levels. The sections of one menu
 * become rows according to their kind, and whole groups become labelled parts, in which a plain
 * tool is a row and a menu is a submenu made of those same sections. No state is kept here: check
 * marks come from the data, and a press only calls back.
 */
import {
  MenuLookDropdownCheckboxItem,
  MenuLookDropdownItem,
  MenuLookDropdownLabel,
  MenuLookDropdownSeparator,
  MenuLookDropdownSub,
  MenuLookDropdownSubContent,
  MenuLookDropdownSubTrigger,
} from '@quendal/design-system/menu-look'
import { Fragment } from 'react'
import type { ToolbarGroup, ToolbarItem, ToolbarRow, ToolbarSection } from './toolbar'

/** The rows of a menu among the tools. */
export const ToolbarMenuSections = ({ sections = [] }: { readonly sections: readonly ToolbarSection[] | undefined }) =>
  sections.map(({ label, rows }, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: Sections have no names of their own.
    <Fragment key={index}>
      {index > 0 && <MenuLookDropdownSeparator />}
      {label && <MenuLookDropdownLabel>{label}</MenuLookDropdownLabel>}
      {rows.map((row) => (
        <MenuRow key={row.id} {...row} />
      ))}
    </Fragment>
  ))

function MenuRow(row: ToolbarRow) {
  const { label, icon, hint, disabled } = row
  // The kind also decides which callback a row has. `row` stays whole so that TypeScript can
  // narrow it in each case.
  switch (row.kind) {
    case 'action':
      return <MenuLookDropdownItem icon={icon} label={label} disabled={disabled} onSelect={() => row.onSelect()} />
    case 'choice':
      return (
        <MenuLookDropdownCheckboxItem
          icon={icon}
          label={label}
          description={hint}
          disabled={disabled}
          checked={row.checked}
          onCheckedChange={() => row.onSelect()}
        />
      )
    // A toggle hands over the new state, where a choice only reports that it was pressed. The
    // comparison makes sure that the callback gets a plain boolean.
    case 'toggle':
      return (
        <MenuLookDropdownCheckboxItem
          markSwitch
          icon={icon}
          label={label}
          description={hint}
          disabled={disabled}
          checked={row.checked}
          onCheckedChange={(isOn) => row.onChange(isOn === true)}
        />
      )
  }
}

/** All tools that have no room in the row. */
export const ToolsMenu = ({ groups }: { readonly groups: readonly ToolbarGroup[] }) =>
  groups.map(({ id, label, items }, index) => (
    <Fragment key={id}>
      {index > 0 && <MenuLookDropdownSeparator />}
      <MenuLookDropdownLabel>{label}</MenuLookDropdownLabel>
      {items.map((item) => (
        <ToolRow key={item.id} {...item} />
      ))}
    </Fragment>
  ))

function ToolRow({ kind, label, icon, sections, pressed, disabled, disabledReason, onSelect }: ToolbarItem) {
  // Menus come first: their tools are in `sections`, and their own `pressed` and `onSelect` are
  // not used here.
  if (kind === 'menu') {
    return (
      <MenuLookDropdownSub>
        <MenuLookDropdownSubTrigger icon={icon} label={label} />
        <MenuLookDropdownSubContent>
          <ToolbarMenuSections sections={sections} />
        </MenuLookDropdownSubContent>
      </MenuLookDropdownSub>
    )
  }
  // Undefined means that the tool is no switch. A `pressed` of false is a switch that is off, and
  // gets a check row below.
  if (pressed === undefined) {
    // The reason is shown only while it applies; an enabled tool has no title here.
    const title = disabled ? disabledReason : undefined
    return (
      <MenuLookDropdownItem icon={icon} label={label} disabled={disabled} title={title} onSelect={() => onSelect?.()} />
    )
  }
  // `onSelect` takes no value, so the new state is not passed on. The owner of the tool works it
  // out from its own state, as it does for a press in the row.
  return (
    <MenuLookDropdownCheckboxItem
      markSwitch
      icon={icon}
      label={label}
      disabled={disabled}
      checked={pressed}
      onCheckedChange={() => onSelect?.()}
    />
  )
}
