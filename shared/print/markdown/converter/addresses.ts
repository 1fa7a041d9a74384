import { isScriptAddress } from '@quendal/kit/outbound'

/** What some of the programs run that a file may be opened in. */
const OTHER_SCRIPTS = /^(?:vbscript:|data:text\/html)/i
const REFERENCE = /&(?:#x([\da-f]{1,6})|#(\d{1,7})|colon);?/gi
const LAST_CODE_POINT = 0x10ffff

/** Whether the address would run something, also with characters that are written out, as markup may have them. */
export function runsScript(address: string): boolean {
  const decoded = address.replaceAll(REFERENCE, (_, hexadecimal?: string, decimal?: string) => {
    if (!hexadecimal && !decimal) return ':'
    const code = hexadecimal ? Number.parseInt(hexadecimal, 16) : Number(decimal)
    return code <= LAST_CODE_POINT ? String.fromCodePoint(code) : ''
  })
  // biome-ignore lint/suspicious/noControlCharactersInRegex: an engine passes over them
  const bare = decoded.replaceAll(/[\u0000-\u0020]/g, '')
  return isScriptAddress(bare) || OTHER_SCRIPTS.test(bare)
}

/** The address as an attribute may hold it. */
export const scrubUrl = (target: string): string => (runsScript(target) ? '#' : target.trim().replaceAll('"', '%22'))
