import type { JsonText } from './json-text'
import { atOnce, type Slices, TOKENS_OF_A_SLICE } from './slices'

interface JsonLayout {
  /** How what stands on one line is spaced: `{"a":[1]}`, `{"a": [1]}` or `{ "a": [1] }`. */
  readonly spacing: 'tight' | 'spaced' | 'padded'
  /** Containers down to this level have a line for each member. */
  readonly levels?: number
  /** Only those are broken that would reach further to the right. */
  readonly width?: number
  /** Puts as many short members on a line as fit. */
  readonly packs?: boolean
  /** Blanks for each level. */
  readonly indent?: number
}

/** Deep texts would become mostly indentation: 200 KB of brackets took 20 GB. */
const LONGEST_GROWTH = 1_000_000
const LONGEST_FACTOR = 10

interface Container {
  readonly isObject: boolean
  readonly isBroken: boolean
  readonly closer: number
  members: number
  /** How far the line of packed members reaches. Nothing after a member that spans lines. */
  lineLength?: number
}

/** Writes the same tokens in the same order. Only the white space between them changes. */
export const layoutJsonText = (json: JsonText, layout: JsonLayout): string => atOnce(layoutInSlices(json, layout))

export function* layoutInSlices(json: JsonText, layout: JsonLayout): Slices<string> {
  const { text, count, starts, links } = json
  const { spacing, width, packs = false, indent = 2 } = layout
  const gap = spacing === 'tight' ? '' : ' '
  const padding = spacing === 'padded' ? ' ' : ''
  const levels = Math.min(layout.levels ?? Number.POSITIVE_INFINITY, deepestLevel(json, indent))
  const measure = width === undefined ? undefined : oneLineLengths(json, gap.length, padding.length)
  const stack: Container[] = []
  const parts: string[] = []
  let out = ''
  /** Where the next value would begin if its member stood on a line of its own. */
  let column = 0

  const newLine = (level: number) => {
    parts.push(out)
    out = `\n${' '.repeat(level * indent)}`
  }

  function begins(index: number): void {
    const parent = stack[stack.length - 1]
    if (!parent) return
    const isFirst = parent.members++ === 0
    if (!parent.isBroken) {
      out += !isFirst ? `,${gap}` : parent.isObject ? padding : ''
      return
    }
    if (!isFirst) out += ','
    const margin = stack.length * indent
    if (!packs || !measure) newLine(stack.length)
    else {
      const valueAt = parent.isObject ? index + 1 : index
      const last = isOpener(text.charCodeAt(starts[valueAt] ?? 0)) ? (links[valueAt] ?? 0) : valueAt
      const prefix = parent.isObject ? keyLength(index) : 0
      const length = measure(valueAt)
      const spansLines = last > valueAt + 1 && margin + prefix + length > (width ?? 0) && stack.length < levels
      const whole = prefix + length + (last + 1 === parent.closer ? 0 : 1)
      const together = (parent.lineLength ?? Number.POSITIVE_INFINITY) + 1 + whole
      if (!spansLines && margin + together <= (width ?? 0)) {
        out += ' '
        parent.lineLength = together
      } else {
        newLine(stack.length)
        parent.lineLength = spansLines ? undefined : whole
      }
    }
    column = margin
  }

  /** With its colon and the blank after it. */
  const keyLength = (index: number) => (links[index] ?? 0) - (starts[index] ?? 0) + 1 + gap.length

  let isValueNext = false
  for (let index = 0; index < count; index++) {
    if ((index + 1) % TOKENS_OF_A_SLICE === 0) yield
    const start = starts[index] ?? 0
    const code = text.charCodeAt(start)
    if (isCloser(code)) {
      const closed = stack.pop()
      if (closed?.members) {
        if (closed.isBroken) newLine(stack.length)
        else if (closed.isObject) out += padding
      }
      out += text[start]
      isValueNext = false
    } else {
      if (!isValueNext) begins(index)
      if (isOpener(code)) {
        // One that the text leaves open has no partner.
        const closer = links[index] || count
        const fits = measure !== undefined && column + measure(index) <= (width ?? 0)
        const isBroken = closer > index + 1 && stack.length < levels && !fits && stack.at(-1)?.isBroken !== false
        stack.push({ isObject: code === 0x7b, isBroken, closer, members: 0 })
        out += text[start]
        isValueNext = false
      } else {
        out += text.slice(start, links[index])
        const isKey: boolean = !isValueNext && stack.at(-1)?.isObject === true
        if (isKey) {
          out += `:${gap}`
          column += keyLength(index)
        }
        isValueNext = isKey
      }
    }
    if (out.length > 65_536) {
      parts.push(out)
      out = ''
    }
  }
  parts.push(out)
  return parts.join('')
}

const isOpener = (code: number) => code === 0x7b || code === 0x5b

const isCloser = (code: number) => code === 0x7d || code === 0x5d

/** The level down to which containers can be broken before the text grows out of bounds. */
function deepestLevel({ text, count, starts, depth }: JsonText, indent: number): number {
  if (depth * indent < LONGEST_FACTOR) return Number.POSITIVE_INFINITY
  /** How many lines begin at each level when all is broken. */
  const lines = new Float64Array(depth + 1)
  let level = 0
  for (let index = 0; index < count; index++) {
    const code = text.charCodeAt(starts[index] ?? 0)
    if (isCloser(code)) level--
    lines[level] = (lines[level] ?? 0) + 1
    if (isOpener(code)) level++
  }
  let room = LONGEST_GROWTH + (LONGEST_FACTOR - 2) * text.length
  for (let deeper = 1; deeper <= depth; deeper++) {
    room -= (lines[deeper] ?? 0) * (deeper * indent + 1)
    if (room < 0) return deeper - 1
  }
  return Number.POSITIVE_INFINITY
}

/** How long the value that begins at a token is on one line. All are measured in one pass. */
function oneLineLengths({ text, count, starts, links }: JsonText, gap: number, padding: number) {
  const ends = new Float64Array(count + 1)
  const open: { isObject: boolean; members: number }[] = []
  let length = 0
  let isValueNext = false
  for (let index = 0; index < count; index++) {
    const start = starts[index] ?? 0
    const code = text.charCodeAt(start)
    if (isCloser(code)) {
      const closed = open.pop()
      if (closed?.isObject && closed.members > 0) length += padding
      isValueNext = false
      length++
    } else {
      const parent = open[open.length - 1]
      if (parent && !isValueNext) length += parent.members++ > 0 ? 1 + gap : parent.isObject ? padding : 0
      if (isOpener(code)) {
        open.push({ isObject: code === 0x7b, members: 0 })
        isValueNext = false
        length++
      } else {
        length += (links[index] ?? 0) - start
        const isKey: boolean = !isValueNext && parent?.isObject === true
        if (isKey) length += 1 + gap
        isValueNext = isKey
      }
    }
    ends[index] = length
  }
  return (index: number): number => {
    const start = starts[index] ?? 0
    if (!isOpener(text.charCodeAt(start))) return (links[index] ?? 0) - start
    return (ends[links[index] ?? 0] ?? 0) - (ends[index] ?? 0) + 1
  }
}
