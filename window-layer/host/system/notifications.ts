import Gio from 'gi://Gio?version=2.0'
import GLib from 'gi://GLib?version=2.0'
import { finished } from '../gjs'

const SERVICE = 'org.freedesktop.Notifications'
const SERVICE_PATH = '/org/freedesktop/Notifications'
const DEFAULT_DURATION = -1

export function watchNotificationService(told: (offered: boolean) => void): void {
  const flags = Gio.BusNameWatcherFlags.AUTO_START
  Gio.bus_watch_name(
    Gio.BusType.SESSION,
    SERVICE,
    flags,
    () => told(true),
    () => told(false),
  )
}

export async function showNotification({ title, body }: { title: string; body: string }): Promise<void> {
  const bus = Gio.DBus.session
  const from = GLib.get_application_name() ?? ''
  // The body may be read as markup, and must stay the text that it is.
  const text = body.replace(/&/g, '&amp;').replace(/</g, '&lt;')
  const content = new GLib.Variant('(susssasa{sv}i)', [from, 0, '', title, text, [], {}, DEFAULT_DURATION])
  await finished(
    (done) => bus.call(SERVICE, SERVICE_PATH, SERVICE, 'Notify', content, null, Gio.DBusCallFlags.NONE, -1, null, done),
    (result) => bus.call_finish(result),
  )
}
