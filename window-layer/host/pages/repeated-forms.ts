// What a page shows may be a server's answer to a form. To show it anew, the engine sends the form again, and asks nobody. The
// person would have ordered twice, by "Reload", by a step back, or by a frame that takes this step while nobody looks.
import Gtk from 'gi://Gtk?version=3.0'
import WebKit2 from 'gi://WebKit2?version=4.1'
import { type OpenDialog, openDialog } from '../system/dialog'
import { isInUse } from './presses'

const { BACK_FORWARD, RELOAD, FORM_RESUBMITTED } = WebKit2.NavigationType
const SHOWING_ANEW = [BACK_FORWARD, RELOAD, FORM_RESUBMITTED]

export const sendsFormAgain = (action: WebKit2.NavigationAction): boolean =>
  !action.is_redirect() &&
  action.get_request().get_http_method() === 'POST' &&
  SHOWING_ANEW.includes(action.get_navigation_type())

/** The question whether a form may be sent again. */
export class RepeatedForms {
  readonly #view: WebKit2.WebView
  #question: OpenDialog | null = null

  constructor(view: WebKit2.WebView) {
    this.#view = view
    view.connect('web-process-terminated', () => this.end())
  }

  /** A page that nobody uses may not ask: its question would take the keyboard from another window. */
  async mayBeSent(isOrdered: boolean): Promise<boolean> {
    const window = this.#view.get_toplevel()
    if (this.#question || !(window instanceof Gtk.Window) || !(isOrdered || isInUse(this.#view))) return false
    const question = openDialog(
      {
        type: 'question',
        message: 'Send the form again?',
        detail:
          'This page is the answer to a form. To load it again, the form has to be sent again, which could repeat an order or a payment.',
        buttons: ['Send Again', 'Cancel'],
        defaultButton: 1,
      },
      window,
    )
    this.#question = question
    const pressed = await question.pressed
    this.#question = null
    return pressed === 0
  }

  /** The page goes elsewhere, or has gone. */
  end(): void {
    this.#question?.close()
  }
}
