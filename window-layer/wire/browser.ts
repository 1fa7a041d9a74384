/** What the plain browser is started with: this as JSON, and then the address to show. */
export interface BrowserSettings {
  /** Where it keeps its cookies and storage. */
  readonly folder: string
  /** The PEM text of the certificate that `*.localhost` servers may show. */
  readonly localCertificate: string | null
  /** A link of the scheme starts the command, with the link as its last argument. */
  readonly links?: { readonly scheme: string; readonly command: readonly string[] }
  /** The process with which it ends. */
  readonly endsWith?: number
}
