const SCRIPT_ADDRESS = /^(?:javascript:|vbscript:|data:text\/html)/
const REFERENCE = /&(?:#x([\da-f]{1,6})|#(\d{1,7})|colon);?/gi
const LAST_CODE_POINT = 0x10ffff

/** Whether the address runs something, however it is spelled. */
export function isScriptAddress(address: string): boolean {
  const decoded = address.replaceAll(REFERENCE, (_, hexadecimal?: string, decimal?: string) => {
    if (!hexadecimal && !decimal) return ':'
    const code = hexadecimal ? Number.parseInt(hexadecimal, 16) : Number(decimal)
    return code <= LAST_CODE_POINT ? String.fromCodePoint(code) : ''
  })
  // biome-ignore lint/suspicious/noControlCharactersInRegex: an engine passes over them
  return SCRIPT_ADDRESS.test(decoded.replaceAll(/[\u0000-\u0020]/g, '').toLowerCase())
}

/** The address as an attribute may hold it. */
export const scrubUrl = (target: string): string =>
  isScriptAddress(target) ? '#' : target.trim().replaceAll('"', '%22')
