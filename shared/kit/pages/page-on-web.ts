/** Where the page lies, for whoever is given its address; nothing for a page on this computer, which opens nowhere else. */
export function pageOnWeb(): Location | undefined {
  const page = typeof window === 'undefined' ? undefined : window.location
  return page?.protocol.startsWith('http') ? page : undefined
}
