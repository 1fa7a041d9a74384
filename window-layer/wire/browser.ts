/** What the plain browser is started with: this as JSON, and then the address to show. */
export interface BrowserSettings {
  /** Where it keeps its cookies and storage. */
  readonly folder: string
  /** The PEM text of the certificate that `*.localhost` servers may show. */
  readonly localCertificate: string | null
  /** Links of the scheme are handed to the command, as its last argument. */
  readonly links?: { readonly scheme: string; readonly command: readonly string[] }
  /** The process with which it ends. */
  readonly endsWith?: number
}
