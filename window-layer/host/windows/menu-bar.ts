import Gdk from 'gi://Gdk?version=3.0'
import GdkPixbuf from 'gi://GdkPixbuf?version=2.0'
import Gio from 'gi://Gio?version=2.0'
import GLib from 'gi://GLib?version=2.0'
import Gtk from 'gi://Gtk?version=3.0'
import type { Keys, ShownItem, ShownRow } from '../../wire'
import { collectSoon } from '../collect'
import { whenIdle } from '../gjs'

type Press = (action: string) => void

function showKeys(label: Gtk.AccelLabel, { key, control, meta, shift, alt }: Keys): void {
  const { CONTROL_MASK, SUPER_MASK, SHIFT_MASK, MOD1_MASK } = Gdk.ModifierType
  const named = () => Gdk.keyval_from_name(key.charAt(0).toUpperCase() + key.slice(1))
  label.set_accel(
    key.length === 1 ? Gdk.unicode_to_keyval(key.charCodeAt(0)) : named(),
    (control ? CONTROL_MASK : 0) | (meta ? SUPER_MASK : 0) | (shift ? SHIFT_MASK : 0) | (alt ? MOD1_MASK : 0),
  )
}

function imageOf({ png, scaleFactor }: NonNullable<ShownItem['icon']>): Gtk.Image | null {
  try {
    const stream = Gio.MemoryInputStream.new_from_bytes(new GLib.Bytes(GLib.base64_decode(png)))
    const picture = GdkPixbuf.Pixbuf.new_from_stream(stream, null)
    return Gtk.Image.new_from_surface(Gdk.cairo_surface_create_from_pixbuf(picture, scaleFactor, null))
  } catch {
    // A row with a damaged icon is still a row.
    return null
  }
}

/** The tick that each row should have, which a press turns over. */
const ticks = new WeakMap<Gtk.CheckMenuItem, boolean>()

function setTick(item: Gtk.CheckMenuItem, checked: boolean): void {
  ticks.set(item, checked)
  item.set_active(checked)
}

/** GTK tells screen readers which row is chosen only of those that have been asked for what they say. */
const makeHeard = (menu: Gtk.MenuShell) => {
  for (const row of [menu, ...menu.get_children()]) row.get_accessible()
}

/** In the bar, the first letter opens the menu with Alt. */
const withKey = (label: string, inBar: boolean) => (inBar ? `_${label.replaceAll('_', '__')}` : label)

function itemOf(row: ShownRow, press: Press, inBar: boolean): Gtk.MenuItem {
  if (row === 'separator') return new Gtk.SeparatorMenuItem()
  const { checked, icon, keys, submenu } = row
  const tick = checked === undefined ? undefined : new Gtk.CheckMenuItem()
  if (tick) setTick(tick, checked === true)
  const item = (tick ?? new Gtk.MenuItem()) as Gtk.MenuItem
  const label = new Gtk.AccelLabel({ label: withKey(row.label, inBar), use_underline: inBar, xalign: 0 })
  const content = new Gtk.Box({ spacing: 6 })
  const image = icon && imageOf(icon)
  if (image) content.add(image)
  content.pack_start(label, true, true, 0)
  if (keys && !inBar) showKeys(label, keys)
  item.add(content)
  item.set_sensitive(row.enabled)

  if (submenu) {
    const menu = new Gtk.Menu()
    for (const inner of submenu) menu.append(itemOf(inner, press, false))
    item.set_submenu(menu)
    menu.connect('show', () => makeHeard(menu))
    return item
  }
  if (inBar) {
    // GTK takes a short press in the bar for the opening of a menu, also where there is none.
    item.connect('button-press-event', () => {
      item.activate()
      return true
    })
  }
  item.connect('activate', () => {
    // Setting a tick comes here too, and so does turning it back after a press.
    if (tick && tick.active === ticks.get(tick)) return
    tick?.set_active(!tick.active)
    press(row.action)
  })
  return item
}

/** Whether two menus differ only in what can change in place: words, ticks, and which rows are grey. */
function areAlike(menu: readonly ShownRow[] = [], other: readonly ShownRow[] = []): boolean {
  return menu.length === other.length && menu.every((row, index) => isAlike(row, other[index]))
}

function isAlike(row: ShownRow, other: ShownRow | undefined): boolean {
  if (row === 'separator' || other === 'separator' || !other) return row === other
  return (
    row.action === other.action &&
    typeof row.checked === typeof other.checked &&
    row.icon?.png === other.icon?.png &&
    row.icon?.scaleFactor === other.icon?.scaleFactor &&
    JSON.stringify(row.keys) === JSON.stringify(other.keys) &&
    Boolean(row.submenu) === Boolean(other.submenu) &&
    areAlike(row.submenu, other.submenu)
  )
}

function changeInPlace(menu: Gtk.Container, rows: readonly ShownRow[]): void {
  for (const [index, item] of (menu.get_children() as Gtk.MenuItem[]).entries()) {
    const row = rows[index]
    if (!row || row === 'separator') continue
    for (const part of (item.get_child() as Gtk.Box).get_children()) {
      if (part instanceof Gtk.Label) part.set_label(withKey(row.label, menu instanceof Gtk.MenuBar))
    }
    item.set_sensitive(row.enabled)
    if (item instanceof Gtk.CheckMenuItem) setTick(item, row.checked === true)
    if (row.submenu) changeInPlace(item.get_submenu() as Gtk.Menu, row.submenu)
  }
  if (menu instanceof Gtk.Menu && menu.get_mapped()) fitWidth(menu.get_toplevel())
}

/** An open menu does not grow with its words, and GTK's own ways to resize it do nothing. */
function fitWidth(popup: Gtk.Widget): void {
  const surface = popup.get_window()
  surface?.resize(popup.get_preferred_width()[1], surface.get_height())
}

const shown = new WeakMap<Gtk.MenuBar, readonly ShownRow[]>()
/** For a bar with an open menu: what fills it once that has closed. */
const putOff = new WeakMap<Gtk.MenuBar, () => void>()

function fillWhenMenuCloses(bar: Gtk.MenuBar): void {
  // The row that was pressed is told only after this signal.
  bar.connect('deactivate', () => whenIdle(() => putOff.get(bar)?.()))
  bar.connect('destroy', () => putOff.delete(bar))
}

export function fillMenuBar(bar: Gtk.MenuBar, rows: readonly ShownRow[], press: Press): void {
  const before = shown.get(bar)
  putOff.delete(bar)
  if (rows === before) return
  // Filling anew closes a menu that is open, and a download changes its row a hundred times.
  if (before && areAlike(rows, before)) {
    shown.set(bar, rows)
    changeInPlace(bar, rows)
    return
  }
  // An app's face arrives a moment after its window, just when a quick hand has opened a menu.
  if (bar.get_selected_item()) {
    putOff.set(bar, () => fillMenuBar(bar, rows, press))
    return
  }
  if (!before) fillWhenMenuCloses(bar)
  else collectSoon()
  shown.set(bar, rows)
  for (const item of bar.get_children()) item.destroy()
  for (const row of rows) bar.append(itemOf(row, press, true))
  makeHeard(bar)
  if (rows.length > 0) bar.show_all()
  else bar.hide()
}

/** The height that a menu bar has in the person's theme and font. */
export function menuBarHeight(): number {
  const window = new Gtk.OffscreenWindow()
  const bar = new Gtk.MenuBar()
  window.add(bar)
  fillMenuBar(bar, [{ action: '', label: 'File', enabled: true }], () => {})
  const [, height] = bar.get_preferred_height()
  window.destroy()
  return height
}
