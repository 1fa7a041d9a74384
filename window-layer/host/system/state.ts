import Gdk from 'gi://Gdk?version=3.0'
import Gio from 'gi://Gio?version=2.0'
import GLib from 'gi://GLib?version=2.0'
import Gtk from 'gi://Gtk?version=3.0'
import type { Bounds, Display } from '../../port/geometry'
import type { Desktop, SystemState } from '../../wire'
import { menuBarHeight } from '../windows/menu-bar'
import { watchNotificationService } from './notifications'
import { textScale } from './text-scale'

const APPEARANCE_SCHEMA = 'org.gnome.desktop.interface'

/** What must not be collected while the host runs, or its signals would stop. */
const watched: unknown[] = []

const plain = ({ x, y, width, height }: Bounds): Bounds => ({ x, y, width, height })

/** The primary one first. */
export function displays(): Display[] {
  const display = Gdk.Display.get_default()
  return Array.from({ length: display?.get_n_monitors() ?? 0 }, (_, index) => display?.get_monitor(index) ?? [])
    .flat()
    .sort((one, other) => Number(other.is_primary()) - Number(one.is_primary()))
    .map((monitor) => ({ bounds: plain(monitor.get_geometry()), workArea: plain(monitor.get_workarea()) }))
}

/** GTK 3 does not follow the desktop's choice of dark by itself, and the engine follows GTK. */
function followColorScheme(look: Gtk.Settings): void {
  if (!Gio.SettingsSchemaSource.get_default()?.lookup(APPEARANCE_SCHEMA, true)?.has_key('color-scheme')) return
  const appearance = new Gio.Settings({ schema_id: APPEARANCE_SCHEMA })
  const darkAnyway = look.gtk_application_prefer_dark_theme
  const follow = () => {
    const dark = darkAnyway || appearance.get_string('color-scheme') === 'prefer-dark'
    if (dark !== look.gtk_application_prefer_dark_theme) look.gtk_application_prefer_dark_theme = dark
  }
  appearance.connect('changed::color-scheme', follow)
  watched.push(appearance)
  follow()
}

const isDark = (look: Gtk.Settings | null) =>
  Boolean(look?.gtk_application_prefer_dark_theme) ||
  /[-:]dark$/i.test(GLib.getenv('GTK_THEME') ?? look?.gtk_theme_name ?? '')

/** Tells the desktop process that the host is ready, and from then on of every change to the computer. */
export function watchSystem(desktop: Desktop): void {
  const look = Gtk.Settings.get_default()
  const screen = Gdk.Screen.get_default()
  const network = Gio.NetworkMonitor.get_default()
  if (look) followColorScheme(look)
  const barHeight = menuBarHeight()
  let notifications = false

  const state = (): SystemState => ({
    displays: displays(),
    dark: isDark(look),
    textScale: textScale(),
    online: network.network_available,
    notifications,
    menuBarHeight: barHeight,
  })
  const changed = () => desktop.tell('system.changed', state())

  look?.connect('notify::gtk-application-prefer-dark-theme', changed)
  look?.connect('notify::gtk-theme-name', changed)
  screen?.connect('monitors-changed', changed)
  screen?.connect('notify::resolution', changed)
  network.connect('notify::network-available', changed)
  watched.push(look, screen, network)
  watchNotificationService((offered) => {
    notifications = offered
    changed()
  })
  desktop.tell('ready', state())
}
