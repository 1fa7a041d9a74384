import type Gtk from 'gi://Gtk?version=3.0'

/** Ends when the window is in front, or gone. From behind, a dialog would take the keyboard from another window. */
export function comesToFront(window: Gtk.Window): Promise<void> {
  return new Promise((resolve) => {
    if (window.is_active) return resolve()
    const end = () => {
      for (const handler of handlers) window.disconnect(handler)
      resolve()
    }
    const handlers = [window.connect('notify::is-active', end), window.connect('destroy', end)]
  })
}
