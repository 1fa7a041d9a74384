import { ownValue } from '@quendal/kit/own-value'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { collectRefNames, OUTLINE_ROW_LIMIT, outlineSchema, type SchemaFieldRow, type SchemaNode } from '../../schema'

const DEFINITIONS = ['$defs', 'definitions']

/** A member of a union. A field may be called "#1" too, so the name doesn't tell. */
export const isVariantRow = ({ pointer }: SchemaFieldRow): boolean => /\/anyOf\/\d+$/.test(pointer)

/** The fields of a schema, and after them the definitions that nothing refers to. The others show where they are used. */
export function schemaPaneRows(schema: SchemaNode): { readonly rows: SchemaFieldRow[]; readonly capped: boolean } {
  const rows = outlineSchema(schema, OUTLINE_ROW_LIMIT, { resolveRefs: true })
  const referenced = collectRefNames(schema)
  const shared = Object.fromEntries(
    DEFINITIONS.filter((keyword) => Object.hasOwn(schema, keyword)).map((keyword) => [keyword, schema[keyword]]),
  )
  for (const keyword of DEFINITIONS) {
    const definitions = ownValue(schema, keyword)
    if (!isPlainRecord(definitions)) continue
    for (const [name, definition] of Object.entries(definitions)) {
      const left = OUTLINE_ROW_LIMIT - rows.length
      if (left <= 0) break
      if (referenced.has(name) || !isPlainRecord(definition)) continue
      const path = `${keyword}/${name}`
      for (const row of outlineSchema({ ...shared, ...definition }, left, { resolveRefs: true })) {
        const own = row.depth === 0 && { name: path, required: false }
        rows.push({ ...row, ...own, pointer: `#/${path}${row.pointer.slice(1)}`, depth: row.depth + 1 })
      }
    }
  }
  return { rows, capped: rows.length >= OUTLINE_ROW_LIMIT }
}

/** Where a union has a single variant beside null, that one's fields stand right under the field. */
export function collapseSingleVariants(rows: readonly SchemaFieldRow[]): SchemaFieldRow[] {
  /** The depths of the dropped rows that are above the current one. */
  const dropped: number[] = []
  return rows.flatMap((row, index) => {
    while ((dropped.at(-1) ?? -1) >= row.depth) dropped.pop()
    const depth = row.depth - dropped.length
    if (row.name === '#1' && isVariantRow(row)) {
      const next = rows.slice(index + 1).find((other) => other.depth <= row.depth)
      if (next?.depth !== row.depth || !isVariantRow(next)) {
        dropped.push(row.depth)
        return []
      }
    }
    return [{ ...row, depth }]
  })
}

/** Without the rows that lie under a closed one. */
export function openRows(rows: readonly SchemaFieldRow[], closed: ReadonlySet<string>): SchemaFieldRow[] {
  let closedAt = Number.POSITIVE_INFINITY
  return rows.filter(({ pointer, depth }) => {
    if (depth > closedAt) return false
    closedAt = closed.has(pointer) ? depth : Number.POSITIVE_INFINITY
    return true
  })
}
