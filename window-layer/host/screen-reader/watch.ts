import Gio from 'gi://Gio?version=2.0'
import GLib from 'gi://GLib?version=2.0'
import { finished } from '../gjs'
import { callBus } from './bus'
import { askReaderAboutKeys } from './keys'

const REGISTRY = 'org.a11y.atspi.Registry'
const REGISTRY_PATH = '/org/a11y/atspi/registry'

/** Magnifiers and keyboards on the screen follow the focus. Only who reads pages aloud waits for them to load. */
const HEARD_BY_READERS = /^document:loadcomplete/i

/** What pages shall tell from their start on. A sandboxed page never learns of a reader that comes later. */
const TOLD_BY_PAGES = ['object:', 'document:']

/** What must not be collected while the host runs, or its signals would stop. */
const kept: Gio.DBusConnection[] = []

async function connect(): Promise<Gio.DBusConnection> {
  const [address] = await callBus<[string]>(
    Gio.DBus.session,
    ['org.a11y.Bus', '/org/a11y/bus', 'org.a11y.Bus', 'GetAddress'],
    null,
  )
  const { AUTHENTICATION_CLIENT, MESSAGE_BUS_CONNECTION } = Gio.DBusConnectionFlags
  return finished(
    (done) =>
      Gio.DBusConnection.new_for_address(address, AUTHENTICATION_CLIENT | MESSAGE_BUS_CONNECTION, null, null, done),
    (result) => Gio.DBusConnection.new_for_address_finish(result),
  )
}

/** Tells whether a screen reader runs, now and at each change. Where none can be reached, it tells nothing. */
export async function watchScreenReader(told: (running: boolean) => void): Promise<void> {
  if (GLib.getenv('NO_AT_BRIDGE') === '1') return
  const bus = await connect().catch(() => undefined)
  // A desktop without accessibility services, which is no fault.
  if (!bus) return
  kept.push(bus)
  let running = false

  const look = async () => {
    const [listeners] = await callBus<[[string, string][]]>(
      bus,
      [REGISTRY, REGISTRY_PATH, REGISTRY, 'GetRegisteredEvents'],
      null,
    )
    const now = listeners.some(
      ([listener, event]) => listener !== bus.get_unique_name() && HEARD_BY_READERS.test(event),
    )
    if (now === running) return
    running = now
    if (running) askReaderAboutKeys(bus)
    told(running)
  }

  for (const event of TOLD_BY_PAGES) {
    const content = new GLib.Variant('(sass)', [event, [], ''])
    await callBus(bus, [REGISTRY, REGISTRY_PATH, REGISTRY, 'RegisterEvent'], content)
  }
  for (const change of ['EventListenerRegistered', 'EventListenerDeregistered']) {
    bus.signal_subscribe(REGISTRY, REGISTRY, change, REGISTRY_PATH, null, Gio.DBusSignalFlags.NONE, () => void look())
  }
  await look()
}
