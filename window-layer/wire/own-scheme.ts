// The engine lets nobody answer `file:`, so our own pages travel under a scheme of ours, with the same paths.
export const OWN_SCHEME = 'orvek-own'

/** What a server sees as the `Origin` of a request from one of our own pages. */
export const OWN_ORIGIN = `${OWN_SCHEME}://files`

export const isOwnAddress = (address: string) => address.startsWith(`${OWN_ORIGIN}/`)

/** Whether the address is one of our own, or tries to be: no web page may lead there. */
export const isLocalAddress = (address: string) => address.startsWith(`${OWN_SCHEME}:`) || address.startsWith('file:')

export const toEngineAddress = (address: string) => address.replace(/^file:\/\/\//, `${OWN_ORIGIN}/`)

export const toPortAddress = (address: string) =>
  isOwnAddress(address) ? `file://${address.slice(OWN_ORIGIN.length)}` : address
