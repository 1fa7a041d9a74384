import Gdk from 'gi://Gdk?version=3.0'
import GdkX11 from 'gi://GdkX11?version=3.0'
import type Gtk from 'gi://Gtk?version=3.0'

/** Shows the window and asks for the focus. */
export function bringForward(window: Pick<Gtk.Window, 'realize' | 'get_window' | 'present_with_time'>): void {
  window.realize()
  const surface = window.get_window()
  // Without a fresh time the window manager takes it for focus stealing, and only lets the taskbar blink.
  window.present_with_time(surface instanceof GdkX11.X11Window ? GdkX11.x11_get_server_time(surface) : Gdk.CURRENT_TIME)
}
