import Gdk from 'gi://Gdk?version=3.0'
import GdkPixbuf from 'gi://GdkPixbuf?version=2.0'
import Gio from 'gi://Gio?version=2.0'
import GLib from 'gi://GLib?version=2.0'
import Gtk from 'gi://Gtk?version=3.0'
import type { Keys, ShownItem, ShownRow } from '../../wire'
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

function itemOf(row: ShownRow, press: Press, inBar: boolean): Gtk.MenuItem {
  if (row === 'separator') return new Gtk.SeparatorMenuItem()
  const { checked, icon, keys, submenu } = row
  const tick = checked === undefined ? undefined : new Gtk.CheckMenuItem({ active: checked })
  const item = (tick ?? new Gtk.MenuItem()) as Gtk.MenuItem
  const label = new Gtk.AccelLabel({ label: row.label, xalign: 0 })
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
    // A press turns the tick over. Turning it back comes here once more, with the tick as it should be.
    if (tick && tick.active === checked) return
    tick?.set_active(checked === true)
    press(row.action)
  })
  return item
}

/** What rows are, but for their words and whether they are grey. */
const shapeOf = (rows: readonly ShownRow[]) =>
  JSON.stringify(rows, (key, value) => (key === 'label' || key === 'enabled' ? undefined : value))

function relabel(menu: Gtk.Container, rows: readonly ShownRow[]): void {
  for (const [index, item] of (menu.get_children() as Gtk.MenuItem[]).entries()) {
    const row = rows[index]
    if (!row || row === 'separator') continue
    for (const part of (item.get_child() as Gtk.Box).get_children()) {
      if (part instanceof Gtk.Label) part.set_label(row.label)
    }
    item.set_sensitive(row.enabled)
    if (row.submenu) relabel(item.get_submenu() as Gtk.Menu, row.submenu)
  }
  if (menu instanceof Gtk.Menu && menu.get_mapped()) fitWidth(menu.get_toplevel())
}

/** An open menu does not grow with its words, and GTK's own ways to resize it do nothing. */
function fitWidth(popup: Gtk.Widget): void {
  const surface = popup.get_window()
  surface?.resize(popup.get_preferred_width()[1], surface.get_height())
}

const shapes = new WeakMap<Gtk.MenuBar, string>()
/** For a bar with an open menu: what fills it once that has closed. */
const putOff = new WeakMap<Gtk.MenuBar, () => void>()

function fillWhenMenuCloses(bar: Gtk.MenuBar): void {
  // The row that was pressed is told only after this signal.
  bar.connect('deactivate', () => whenIdle(() => putOff.get(bar)?.()))
  bar.connect('destroy', () => putOff.delete(bar))
}

export function fillMenuBar(bar: Gtk.MenuBar, rows: readonly ShownRow[], press: Press): void {
  const shape = shapeOf(rows)
  putOff.delete(bar)
  // Filling anew closes a menu that is open, and a download changes its row a hundred times.
  if (shape === shapes.get(bar)) {
    relabel(bar, rows)
    return
  }
  // An app's face arrives a moment after its window, just when a quick hand has opened a menu.
  if (bar.get_selected_item()) {
    putOff.set(bar, () => fillMenuBar(bar, rows, press))
    return
  }
  if (!shapes.has(bar)) fillWhenMenuCloses(bar)
  shapes.set(bar, shape)
  for (const item of bar.get_children()) item.destroy()
  for (const row of rows) bar.append(itemOf(row, press, true))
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
