import { quoted } from '../rest/address-values'
import { assertColumnPath } from './rules/column-names'

/** For `or`: a row matches when any of the columns contains the text, taken literally and in any case. */
export function searchFilterOf(columns: readonly string[], text: string): string {
  for (const column of columns) assertColumnPath('searchFilterOf', column)
  const wanted = text.trim()
  // PostgREST reads a star in `ilike` as a wildcard and offers no escape for it.
  const condition = wanted.includes('*')
    ? `imatch.${quoted(wanted.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&'))}`
    : `ilike.${quoted(`%${wanted.replace(/[\\%_]/g, '\\$&')}%`)}`
  return columns.map((column) => `${column}.${condition}`).join(',')
}
