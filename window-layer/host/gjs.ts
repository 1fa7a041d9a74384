import Gdk from 'gi://Gdk?version=3.0'
import type Gio from 'gi://Gio?version=2.0'
import GLib from 'gi://GLib?version=2.0'

/** One of GLib's calls that end in a callback, as a promise. */
export function finished<Result>(
  start: (done: (source: unknown, result: Gio.AsyncResult) => void) => void,
  finish: (result: Gio.AsyncResult) => Result,
): Promise<Result> {
  return new Promise((resolve, reject) =>
    start((_source, result) => {
      try {
        resolve(finish(result))
      } catch (error) {
        reject(error)
      }
    }),
  )
}

/** Runs once every message and event that is waiting has been handled. */
export function whenIdle(run: () => void): void {
  GLib.idle_add(GLib.PRIORITY_DEFAULT_IDLE, () => {
    run()
    return GLib.SOURCE_REMOVE
  })
}

export const readText = (file: string) => new TextDecoder().decode(GLib.file_get_contents(file)[1])

/** The folder that the running bundle lies in. */
export const HOST_FOLDER = GLib.path_get_dirname(GLib.filename_from_uri(import.meta.url)[0])

/** Reads "#rrggbb" or "#rrggbbaa". */
export function colorOf(text: string): Gdk.RGBA {
  const color = new Gdk.RGBA()
  color.parse(text.slice(0, 7))
  if (text.length === 9) color.alpha = Number.parseInt(text.slice(7), 16) / 255
  return color
}

/** The host of a web page, by which its site is told from others. Nothing for other addresses. */
export function siteOf(address: string | null): string | null {
  if (!address?.startsWith('http')) return null
  return GLib.Uri.parse(address, GLib.UriFlags.ENCODED | GLib.UriFlags.PARSE_RELAXED).get_host()
}
