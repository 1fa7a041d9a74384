// The categories that a marked part can be filed under, in the host's rows.
import type { CategoryRow } from '@quendal/design-system/deck-answers/source'

export interface NewCategory {
  readonly name: string
  readonly row: string | undefined
}

export interface ChipRow {
  readonly id: string | undefined
  readonly label?: string
  readonly categories: readonly string[]
}

/** What no row names stands in the first one; without rows all stand together. */
export function chipRows(
  rows: readonly CategoryRow[] | undefined,
  offered: readonly string[],
  added: readonly NewCategory[],
): ChipRow[] {
  const addedNames = added.map(({ name }) => name)
  if (!rows?.length) return [{ id: undefined, categories: [...new Set([...offered, ...addedNames])] }]
  const named = new Set(rows.flatMap(({ categories }) => categories))
  return rows.map(({ id, label, categories }, at) => {
    const unnamed = at === 0 ? offered.filter((name) => !named.has(name) && !addedNames.includes(name)) : []
    const own = added.filter(({ row }) => row === id).map(({ name }) => name)
    return { id, label, categories: [...new Set([...categories, ...unnamed, ...own])] }
  })
}
