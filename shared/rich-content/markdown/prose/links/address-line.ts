const LONGEST = 40

/** The text with its middle left out, when it is longer than this. */
function middleTruncate(text: string, length: number): string {
  const half = Math.floor(length / 2)
  return text.length <= length ? text : `${text.slice(0, half)}...${text.slice(text.length - half)}`
}

/** An address in one line. The end of its site's name stays, since that says whose it is; the rest can say anything. */
export function addressLine(address: string): string {
  const url = /^https?:/i.test(address) ? URL.parse(address) : null
  if (!url || (address.length <= LONGEST && !url.username)) return middleTruncate(address, LONGEST)
  const { host, origin } = url
  if (host.length >= LONGEST) return `...${host.slice(-LONGEST)}`
  url.username = url.password = ''
  return host + middleTruncate(url.href.slice(origin.length), LONGEST - host.length)
}
