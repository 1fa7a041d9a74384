// Plays the desktop's notification service, and prints the title and body of each notification. Run by `gjs -m`.
import Gio from 'gi://Gio'
import GLib from 'gi://GLib'

const NAME = 'org.freedesktop.Notifications'
const args = ['s', 'u', 's', 's', 's', 'as', 'a{sv}', 'i'].map((type) => `<arg type="${type}" direction="in"/>`)
const service = Gio.DBusExportedObject.wrapJSObject(
  `<node><interface name="${NAME}"><method name="Notify">${args.join('')}</method></interface></node>`,
  { Notify: (_from, _replaces, _icon, title, body) => print(`${title}: ${body}`) },
)
service.export(Gio.DBus.session, '/org/freedesktop/Notifications')
Gio.bus_own_name_on_connection(Gio.DBus.session, NAME, Gio.BusNameOwnerFlags.NONE, null, null)
GLib.MainLoop.new(null, false).run()
