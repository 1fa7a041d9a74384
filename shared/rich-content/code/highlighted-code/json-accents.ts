// The words of kinds, found in JSON: which kind a value is of, and the fields and types that a schema names.

export type JsonAccent = 'kind-key' | 'kind-name' | 'field' | 'type'

export interface AccentRange {
  readonly start: number
  readonly end: number
  readonly accent: JsonAccent
}

interface Container {
  readonly isObject: boolean
  /** The key that it lies under, and the key that the container around it lies under. */
  readonly key: string | undefined
  readonly holderKey: string | undefined
  /** Of an object: the last key read, until its value has ended. */
  pending?: string | undefined
}

const VALUE_KEYS: readonly (string | undefined)[] = ['const', 'default', 'enum', 'examples']

/** By line. In each line the ranges follow one another. */
export function jsonAccents(code: string): Map<number, AccentRange[]> {
  const found = new Map<number, AccentRange[]>()
  const containers: Container[] = []
  let line = 0
  let lineStart = 0
  const marks = /["{}[\],\n]/g
  for (let mark = marks.exec(code); mark; mark = marks.exec(code)) {
    const top = containers.at(-1)
    switch (mark[0]) {
      case '\n':
        line++
        lineStart = marks.lastIndex
        break
      case '{':
      case '[':
        containers.push({ isObject: mark[0] === '{', key: top?.pending, holderKey: top?.key })
        if (top) top.pending = undefined
        break
      case '}':
      case ']':
        containers.pop()
        break
      case ',':
        if (top) top.pending = undefined
        break
      default: {
        const end = stringEnd(code, marks.lastIndex)
        marks.lastIndex = end
        const isClosed = code[end - 1] === '"' && end - 1 > mark.index
        const text = code.slice(mark.index + 1, isClosed ? end - 1 : end)
        const isKey = isClosed && startsWithColon(code, end)
        const accent = isKey ? accentOfKey(text, top) : accentOfValue(top)
        if (top?.isObject) top.pending = isKey ? text : undefined
        if (!accent) break
        const ranges = found.get(line) ?? []
        ranges.push({ start: mark.index - lineStart, end: end - lineStart, accent })
        found.set(line, ranges)
      }
    }
  }
  return found
}

/** Just after the closing quote, or at the line's end. */
function stringEnd(code: string, start: number): number {
  const stops = /\\[^\n]|["\n]/g
  stops.lastIndex = start
  for (let stop = stops.exec(code); stop; stop = stops.exec(code)) {
    if (stop[0] === '"') return stops.lastIndex
    if (stop[0] === '\n') return stop.index
  }
  return code.length
}

function startsWithColon(code: string, start: number): boolean {
  const blanks = /[ \t\r\n]*/y
  blanks.lastIndex = start
  blanks.exec(code)
  return code[blanks.lastIndex] === ':'
}

function accentOfKey(key: string, holder: Container | undefined): JsonAccent | undefined {
  if (key === '__kind') return 'kind-key'
  return holder?.isObject && holder.key === 'properties' ? 'field' : undefined
}

function accentOfValue(holder: Container | undefined): JsonAccent | undefined {
  if (!holder) return undefined
  const { isObject, key, holderKey, pending } = holder
  if (isObject) {
    if (pending === '__kind' || (key === '__kind' && VALUE_KEYS.includes(pending))) return 'kind-name'
    return pending === 'type' ? 'type' : undefined
  }
  if (key === 'required') return 'field'
  if (holderKey === '__kind' && VALUE_KEYS.includes(key)) return 'kind-name'
  return key === 'type' ? 'type' : undefined
}
