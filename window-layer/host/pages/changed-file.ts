import Gtk from 'gi://Gtk?version=3.0'
import type WebKit2 from 'gi://WebKit2?version=4.1'
import { openDialog } from '../system/dialog'
import { isInUse } from './presses'

/** A form was not sent, since one of its files is no longer as it was when the person chose it. Their page stays as it is. */
export function tellOfChangedFile(view: WebKit2.WebView): void {
  const window = view.get_toplevel()
  if (!(window instanceof Gtk.Window) || !isInUse(view)) return
  openDialog(
    {
      type: 'warning',
      message: 'The form was not sent',
      detail: 'A file has changed since you chose it, or is gone. Choose it again, then send the form.',
      buttons: ['OK'],
    },
    window,
  )
}
