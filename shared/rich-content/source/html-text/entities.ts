const NAMED = new Map([
  ['amp', '&'],
  ['lt', '<'],
  ['gt', '>'],
  ['quot', '"'],
  ['apos', "'"],
  ['nbsp', ' '],
])
const LAST_CHARACTER = 0x10_ff_ff

/** The text as it is read. Entities beyond the few that everybody writes stay as they are. */
export function decodeHtmlEntities(text: string): string {
  return text.replace(
    /&(?:#x([\da-f]+)|#(\d+)|([a-z]+));/gi,
    (entity, hex?: string, decimal?: string, name?: string) => {
      if (name !== undefined) return NAMED.get(name.toLowerCase()) ?? entity
      const number = hex === undefined ? Number(decimal) : Number.parseInt(hex, 16)
      return number > 0 && number <= LAST_CHARACTER ? String.fromCodePoint(number) : entity
    },
  )
}
