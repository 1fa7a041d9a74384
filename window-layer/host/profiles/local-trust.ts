import Gio from 'gi://Gio?version=2.0'
import type WebKit2 from 'gi://WebKit2?version=4.1'

/** Lets the `*.localhost` hosts that the certificate names show it. The engine wants each by its full name. */
export function trustLocalCertificate(context: WebKit2.WebContext, pem: string): void {
  const certificate = Gio.TlsCertificate.new_from_pem(pem, -1)
  for (const name of certificate.get_dns_names() ?? []) {
    const host = new TextDecoder().decode(name.toArray())
    if (host.endsWith('.localhost')) context.allow_tls_certificate_for_host(certificate, host)
  }
}
