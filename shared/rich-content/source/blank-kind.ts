import { globalSlot } from '@quendal/kit/global-slot'

const MOST_LOGGED = 50
const MOST_KEYS = 12
const LONGEST_VALUE = 64
const TELLING_KEYS = ['id', '_id', '_record_id', 'record_id', 'block_id', 'agent_id', 'slug', 'type']

const logged = () => globalSlot('quendal.content-ir.blank-kinds', () => new Set<string>())

/**
 * Whether the value's kind is the empty text, which no writer may leave there. Says so on the console, once for each
 * place that read it and each summary.
 */
export function isBlankKind(place: string, kind: unknown, summary?: () => string): boolean {
  if (kind !== '') return false
  const about = summary?.() ?? ''
  const key = `${place}|${about}`
  if (logged().size < MOST_LOGGED && !logged().has(key)) {
    logged().add(key)
    console.error('BLANK __kind: content-ir rule 31 @', place, about)
  }
  return true
}

/** The shape of a record in one line, without its content. */
export function kindShapeFingerprint(record: Readonly<Record<string, unknown>>): string {
  const keys = Object.keys(record)
  const named = `keys=[${keys.slice(0, MOST_KEYS).join(',')}${keys.length > MOST_KEYS ? ',…' : ''}]`
  const telling = TELLING_KEYS.flatMap((key) => {
    const value = Object.hasOwn(record, key) ? record[key] : undefined
    const isShort = typeof value === 'number' || (typeof value === 'string' && value.length <= LONGEST_VALUE)
    return isShort ? [`${key}=${value}`] : []
  })
  const letters = keys.map((key) => letterOf(record[key])).join('')
  return `${named} ${telling.join(' ')} shape=${keys.length}:${letters}`.trim()
}

function letterOf(value: unknown): string {
  if (Array.isArray(value)) return 'a'
  return value === null ? 'n' : (typeof value).charAt(0)
}
