/**
 * Where the page lies, for whoever is given its address. One that lies on the person's computer opens nowhere else: its address
 * would only tell of their folders, and of what they have searched for.
 */
export function pageOnWeb(): Location | undefined {
  const page = typeof window === 'undefined' ? undefined : window.location
  return page?.protocol.startsWith('http') ? page : undefined
}
