import Gio from 'gi://Gio?version=2.0'
import type WebKit2 from 'gi://WebKit2?version=4.1'

/** The local platform's certificate, and the hosts that may show it. Empty everywhere else. */
let allowed: readonly { readonly certificate: Gio.TlsCertificate; readonly host: string }[] = []

/** Lets the hosts that the certificate names show it, if none can be a real site. The engine wants each by its full name. */
export function trustLocalCertificate(context: WebKit2.WebContext, pem: string): void {
  const certificate = Gio.TlsCertificate.new_from_pem(pem, -1)
  allowed = (certificate.get_dns_names() ?? [])
    .map((name) => ({ certificate, host: new TextDecoder().decode(name.toArray()) }))
    .filter(({ host }) => /\.(?:localhost|test)$/.test(host))
  trustAgain(context)
}

/** To be called before each load: only the network process knows of it, and a new one has to be told. */
export function trustAgain(context: WebKit2.WebContext): void {
  for (const { certificate, host } of allowed) context.allow_tls_certificate_for_host(certificate, host)
}

/**
 * A page's own requests begin unseen. The first one that a new network process refuses has it told, for those that follow. The
 * view holds the answers, so nothing here may hold the view: no collection would ever take the two.
 */
export function trustRequestsOf(view: WebKit2.WebView): void {
  if (allowed.length === 0) return
  const context = view.web_context
  view.connect('resource-load-started', (_view, resource) => {
    resource.connect('failed-with-tls-errors', () => trustAgain(context))
  })
}
