import { isTrimmedUuid } from '@quendal/kit/format'
import { nameAsSeen, withIdsWhereAlike } from '@quendal/kit/name-as-seen'
import type { RecordValues } from '@quendal/records'

interface NamedRecord {
  readonly id: string
  readonly name: string
  readonly document: RecordValues
}

/** A value that people can read as it is; an id is none. */
function wordsOf(value: unknown): string {
  if (typeof value === 'boolean') return value ? 'Yes' : 'No'
  if (typeof value === 'number') return String(value)
  return typeof value === 'string' && !isTrimmedUuid(value) ? value.trim() : ''
}

type Words = ReadonlyMap<string, string>

const wordsOfDocument = (document: RecordValues): Words =>
  new Map(
    Object.entries(document).flatMap(([key, value]) => {
      const words = key.startsWith('_') ? '' : wordsOf(value)
      return words ? [[key, words]] : []
    }),
  )

/** The fields that show which is which: one alone where no two records share its value, else the first two that differ. */
function tellingFields(records: readonly Words[], name: string): readonly string[] {
  const keys = new Set(records.flatMap((words) => [...words.keys()]))
  const differing = [...keys].flatMap((key) => {
    const values = records.map((words) => nameAsSeen(words.get(key) ?? ''))
    const count = new Set(values).size
    return count > 1 && values.some((value) => value !== name) ? { key, count } : []
  })
  const alone = differing.find(({ count }) => count === records.length)
  return alone ? [alone.key] : differing.slice(0, 2).map(({ key }) => key)
}

/** For records of the same name, by id: what tells them apart. */
export function tellApartDetails(records: readonly NamedRecord[]): ReadonlyMap<string, string> {
  const details = new Map<string, string>()
  for (const [name, group] of Map.groupBy(records, (record) => nameAsSeen(record.name))) {
    if (group.length < 2) continue
    const members = group.map(({ id, document }) => ({ id, words: wordsOfDocument(document) }))
    const keys = tellingFields(
      members.map(({ words }) => words),
      name,
    )
    const lines = members.map(({ id, words }) => [id, keys.flatMap((key) => words.get(key) ?? []).join(' · ')] as const)
    for (const [id, line] of withIdsWhereAlike(new Map(lines))) if (line) details.set(id, line)
  }
  return details
}
