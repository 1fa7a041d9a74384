import Gio from 'gi://Gio?version=2.0'
import type GLib from 'gi://GLib?version=2.0'
import { finished } from '../gjs'

const { NONE } = Gio.DBusCallFlags

/** Where to find a method on a bus: the service, the object, the interface and its own name. */
type BusMethod = readonly [service: string, path: string, from: string, method: string]

export async function callBus<Answer>(
  bus: Gio.DBusConnection,
  [service, path, from, method]: BusMethod,
  content: GLib.Variant | null,
  longestWaitMs = -1,
): Promise<Answer> {
  const answer = await finished(
    (done) => bus.call(service, path, from, method, content, null, NONE, longestWaitMs, null, done),
    (result) => bus.call_finish(result),
  )
  return answer.recursiveUnpack() as Answer
}
