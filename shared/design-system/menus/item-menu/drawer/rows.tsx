import { flag } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Button, type ButtonProps } from '@quendal/design-system/control-button'
import { MENU_LOOK_CLASSES } from '@quendal/design-system/menu-look/classes'
import { MenuBox, MenuSwitch } from '@quendal/design-system/menu-look/marks'
import { rowLink } from '@quendal/design-system/menu-parts/row'
import { CheckGlyph, ChevronRightGlyph } from '@quendal/icons/glyphs'
import { Fragment, type ReactNode } from 'react'
import {
  type CheckboxItem,
  type CommandItem,
  isDestructiveItem,
  type LinkItem,
  type MenuItem,
  type MenuSection,
  type SubmenuItem,
  secondaryLineOf,
  shownSections,
} from '../entries'
import { runEntryAction, runMenuToggle } from '../run-entries'

export interface DrawerRowActions {
  onCommand(entry: CommandItem): void
  onToggle(entry: CheckboxItem, checked: boolean): void
  /** Reports a choice from the drawer's trigger. */
  onChoose(): void
  close(): void
  drill(submenuId: string): void
}

interface RowProps<Entry> {
  entry: Entry
  actions: DrawerRowActions
}

const CHECK = <CheckGlyph className="size-5 shrink-0 text-primary-ink" />
const CHEVRON = <ChevronRightGlyph className="size-5 shrink-0 text-muted-foreground rtl:-scale-x-100" />

export function DrawerMenuRows({ sections, actions }: { sections: readonly MenuSection[]; actions: DrawerRowActions }) {
  return shownSections(sections).map(({ key, label, notes = [], items }, index) => (
    <Fragment key={key}>
      {index > 0 && <hr className="mx-3 my-1.5" />}
      {label && (
        <div className="wrap-anywhere px-3 pt-2 pb-1 font-medium text-caption text-muted-foreground uppercase tracking-wide">
          {label}
        </div>
      )}
      {[...new Set(notes)].map((note) => (
        <div key={note} className="wrap-anywhere px-3 py-1 text-callout text-muted-foreground">
          {note}
        </div>
      ))}
      {items.map((entry) => (
        <DrawerMenuRow key={entry.id} entry={entry} actions={actions} />
      ))}
    </Fragment>
  ))
}

/** Closes the drawer, does what was chosen, and reports the choice. */
function choose({ close, onChoose }: DrawerRowActions, run?: () => void): void {
  close()
  run?.()
  onChoose()
}

export function DrawerMenuRow({ entry, actions }: RowProps<MenuItem>) {
  switch (entry.kind) {
    case 'submenu':
      return <SubmenuRow entry={entry} actions={actions} />
    case 'checkbox':
      return <CheckboxRow entry={entry} actions={actions} />
    case 'link':
      return <LinkRow entry={entry} actions={actions} />
    default:
      if (entry.href && !entry.onSelect)
        return <LinkRow entry={{ ...entry, kind: 'link', href: entry.href }} actions={actions} />
      return <RowButton entry={entry} onClick={() => choose(actions, () => actions.onCommand(entry))} />
  }
}

function RowBody({ entry }: { entry: MenuItem }) {
  const {
    icon: Icon,
    iconClassName = 'text-muted-foreground',
    label,
    description,
    badge,
    disabled,
    disabledReason,
  } = entry
  const line = secondaryLineOf(entry)
  return (
    <>
      {Icon && <Icon className={cn('size-4.5 shrink-0', !isDestructiveItem(entry) && !disabled && iconClassName)} />}
      <span className="flex min-w-0 flex-1 flex-col">
        <span dir="auto" className="truncate text-[0.9375rem]/5" title={description}>
          {label}
        </span>
        {(isGiven(line) || description) && (
          <span
            data-row-status={flag(isGiven(line) && !(disabled && disabledReason))}
            data-touch-hint-drawer={flag(!isGiven(line))}
            className="wrap-anywhere whitespace-normal text-footnote text-muted-foreground"
          >
            {isGiven(line) ? line : description}
          </span>
        )}
      </span>
      {isGiven(badge) && (
        <span data-drawer-badge="" className={MENU_LOOK_CLASSES.badge}>
          {badge}
        </span>
      )}
    </>
  )
}

function RowButton({
  entry,
  before,
  after,
  ...props
}: ButtonProps & { entry: MenuItem; before?: ReactNode; after?: ReactNode }) {
  return (
    <Button
      variant="quiet"
      placement="row"
      data-row-size="drawer"
      data-row-tone={isDestructiveItem(entry) ? 'destructive' : undefined}
      disabled={entry.disabled}
      {...entry.dataAttributes}
      {...props}
    >
      <span className="flex w-full min-w-0 items-center gap-3">
        {before}
        <RowBody entry={entry} />
        {after}
      </span>
    </Button>
  )
}

function SubmenuRow({ entry, actions }: RowProps<SubmenuItem>) {
  const { id, label, check, select, disabled } = entry
  const opener = { 'data-opens-level': id, disabled, onClick: () => actions.drill(id) }
  return (
    <div className="flex items-center">
      {check && (
        <span className="ms-3 flex w-4.5 shrink-0 justify-center [--cm-box-reach:-0.875rem]">
          <MenuBox
            checked={check.checked}
            label={check.label ?? label}
            onToggle={disabled ? undefined : (checked) => runMenuToggle({ ...check, label }, checked)}
          />
        </span>
      )}
      {select ? (
        <>
          <RowButton
            entry={entry}
            aria-current={select.checked || undefined}
            after={select.checked && CHECK}
            onClick={() => choose(actions, () => runEntryAction(label, () => select.onSelect()))}
          />
          <Button
            variant="quiet"
            aria-label={`Open ${label}`}
            className="size-11 shrink-0"
            icon={CHEVRON}
            {...opener}
          />
        </>
      ) : (
        <RowButton entry={entry} after={CHEVRON} {...opener} />
      )}
    </div>
  )
}

function CheckboxRow({ entry, actions }: RowProps<CheckboxItem>) {
  const { checked, closes, markBox, markSwitch, disabled } = entry
  const toggle = () => actions.onToggle(entry, !checked)
  return (
    <RowButton
      entry={entry}
      role={markSwitch ? 'switch' : 'checkbox'}
      aria-checked={checked}
      before={markBox && !markSwitch && <MenuBox checked={checked} />}
      after={markSwitch ? <MenuSwitch checked={checked} disabled={disabled} /> : !markBox && checked && CHECK}
      onClick={() => (closes ? choose(actions, toggle) : toggle())}
    />
  )
}

function LinkRow({ entry, actions }: RowProps<LinkItem>) {
  const link = rowLink({ href: entry.href, target: entry.target, disabled: entry.disabled })
  return (
    <a
      {...entry.dataAttributes}
      {...(link ? { ...link, onClick: () => choose(actions) } : { role: 'link', 'aria-disabled': true })}
      draggable={false}
      className={cn(
        'focus-ring flex min-h-12 cursor-default items-center gap-3 rounded-[0.625rem] px-3 py-1.5 -outline-offset-3!',
        link ? 'hover:bg-fill active:bg-accent' : 'text-disabled-foreground',
      )}
    >
      <RowBody entry={link ? entry : { ...entry, disabled: true }} />
    </a>
  )
}
