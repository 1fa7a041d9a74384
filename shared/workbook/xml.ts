export const SPREADSHEET_NAMESPACE = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main'

const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }

/** What XML cannot hold or would change, and an underscore that a reader would take for the start of such a code. */
const NEEDS_A_CODE = /(?![\t\n])[\p{Cc}\uFFFE\uFFFF]|_(?=x[0-9a-fA-F]{4}_)/gu

/** A text as an element's content or an attribute's value. */
export function escaped(text: string): string {
  return text
    .replace(/[&<>"]/g, (sign) => ENTITIES[sign] ?? sign)
    .replace(NEEDS_A_CODE, (sign) => `_x${sign.charCodeAt(0).toString(16).toUpperCase().padStart(4, '0')}_`)
}
