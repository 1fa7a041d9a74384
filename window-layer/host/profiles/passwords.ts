// The passwords that people type for sites, as for those of a company's network. They belong to whoever is signed in, and go
// with all else in their profile.
import Soup from 'gi://Soup?version=3.0'
import WebKit2 from 'gi://WebKit2?version=4.1'
import { add, sentTo } from './cookies'

/** Those whose network process may know a password. */
const asked = new WeakSet<WebKit2.WebContext>()

/**
 * The engine would keep it in the keyring, if the person likes, and offer it to everybody after them. Nothing tells there which
 * passwords are whose.
 */
export function keepForRunAlone(view: WebKit2.WebView, request: WebKit2.AuthenticationRequest): void {
  asked.add(view.web_context)
  request.set_can_save_credentials(false)
  request.set_proposed_credential(new WebKit2.Credential('', '', WebKit2.CredentialPersistence.NONE))
}

/** Ends when the context has a network process that knows none. */
export async function forgetPasswords(context: WebKit2.WebContext): Promise<void> {
  if (!asked.delete(context)) return
  const jar = context.get_cookie_manager()
  // See `forget-passwords.c`.
  const sign = Soup.Cookie.new('forget;passwords', '', 'passwords.invalid', '/', -1)
  // The process ends before it can answer.
  await add(jar, sign).catch(() => {})
  await sentTo(jar, 'https://localhost/')
}
