export const withoutFragment = (address: string) => address.replace(/#.*/, '')

/** Whether going from the shown address to the other only moves within the document, and loads nothing. */
export const isWithinDocument = (shown: string, address: string) =>
  address.includes('#') && withoutFragment(address) === withoutFragment(shown)
