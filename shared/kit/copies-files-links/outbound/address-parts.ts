// Addresses are cut as text: `URL` would re-encode the parts that must reach the other site as they are.

export interface AddressParts {
  readonly base: string
  /** The query's `key=value` texts, without empty ones. */
  readonly pairs: readonly string[]
  /** With its `#`, or empty. */
  readonly fragment: string
}

export function splitAddress(address: string): AddressParts {
  const [, base = '', query = '', fragment = ''] = /^([^?#]*)\??([^#]*)(.*)$/s.exec(address) ?? []
  return { base, pairs: query.split('&').filter(Boolean), fragment }
}

export function joinAddress({ base, pairs, fragment }: AddressParts): string {
  return `${base}?${pairs.join('&')}${fragment}`
}

/** The pair's key, decoded and in lower case. */
export function keyOfPair(pair: string): string {
  const [key = ''] = pair.split('=', 1)
  try {
    return decodeURIComponent(key.replaceAll('+', ' ')).toLowerCase()
  } catch {
    // A stray percent sign: the key counts as it stands.
    return key.toLowerCase()
  }
}
