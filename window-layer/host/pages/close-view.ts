import GObject from 'gi://GObject?version=2.0'
import type WebKit2 from 'gi://WebKit2?version=4.1'
import { WORLD } from '../../wire/in-page'
import { collectSoon } from '../collect'

/**
 * Destroying a view ends its page process, but the three helper processes of its sandbox run until the view is
 * collected, which a host with a small heap may not do all day.
 */
export function closeView(view: WebKit2.WebView): void {
  // The view holds its scripts, its history and its input method, whose listeners hold the view: rings that no collection can see
  // through.
  GObject.signal_handlers_destroy(view.get_user_content_manager())
  GObject.signal_handlers_destroy(view.get_back_forward_list())
  const method = view.get_input_method_context()
  if (method) GObject.signal_handlers_destroy(method)
  // Else a process that other pages still use would keep our scripts, as they can send messages to us.
  view.get_user_content_manager().unregister_script_message_handler_in_world(WORLD, WORLD)
  view.destroy()
  collectSoon()
}
