import { isRecord } from '@quendal/kit/unknown-value'

/** What an answer does next. */
export type Step =
  | { readonly kind: 'text'; readonly text: string }
  | { readonly kind: 'pause'; readonly ms: number }
  /** A line of the stream as it stands, but for its placeholders. */
  | { readonly kind: 'line'; readonly line: Readonly<Record<string, unknown>> }
  /** Hands a tool call to the page, and goes on when that has answered. */
  | { readonly kind: 'call'; readonly tool: string; readonly arguments: Readonly<Record<string, unknown>> }

/** Cuts a text so that each word, with the space behind it, can have a line of the stream. */
export const WORDS = /\S+\s*|\s+/g

const DIRECTIVE = /^@(pause|line|piece|repeat|times|call) +(.+)$/

/**
 * A script is the markdown that the agent writes, word by word. Lines of their own steer it:
 *
 *     @pause 800         waits for so many milliseconds, or until somebody presses "Retry now"
 *     @line {"event":…}  sends any other line of the stream
 *     @call find {"a":1} asks the page for a tool; calls that follow each other are asked for at once
 *     @piece 100         from here on sends so many characters in a line, instead of a word
 *     @repeat 60000      writes the text so far again and again, up to so many characters in all
 *     @times 9 {"a":1},  writes the rest of the line so many times
 */
export function readScript(source: string): Step[] {
  const steps: Step[] = []
  let piece: RegExp = WORDS
  let written = ''
  let text = ''

  function write() {
    for (const part of text.match(piece) ?? []) steps.push({ kind: 'text', text: part })
    written += text
    text = ''
  }

  for (const line of source.split(/(?<=\n)/)) {
    const [, name, value = ''] = DIRECTIVE.exec(line.trimEnd()) ?? []
    if (name === undefined) {
      text += line
      continue
    }
    if (name === 'repeat') {
      const unit = written + text
      text += unit.repeat(Math.ceil(Number(value) / unit.length)).slice(0, Number(value) - unit.length)
    }
    if (name === 'times') {
      const [count = '', ...words] = value.split(' ')
      text += `${words.join(' ')}\n`.repeat(Number(count))
    }
    write()
    if (name === 'pause') steps.push({ kind: 'pause', ms: Number(value) })
    if (name === 'piece') piece = new RegExp(`[^]{1,${Number(value)}}`, 'g')
    if (name === 'line') steps.push({ kind: 'line', line: JSON.parse(value) })
    if (name === 'call') {
      const [tool = '', ...given] = value.split(' ')
      steps.push({ kind: 'call', tool, arguments: JSON.parse(given.join(' ') || '{}') })
    }
  }
  write()
  return steps
}

interface Placeholders {
  readonly request: string
  readonly conversation: string
  readonly row: string
  readonly operation: string
}

/** Puts the run's own ids in place of `$request`, `$conversation`, `$row` and `$operation`, and a time in place of `$now+3`. */
export function filledIn(value: unknown, ids: Placeholders): unknown {
  if (Array.isArray(value)) return value.map((item) => filledIn(item, ids))
  if (isRecord(value)) return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, filledIn(item, ids)]))
  if (typeof value !== 'string') return value
  const [, seconds] = /^\$now\+(\d+)$/.exec(value) ?? []
  if (seconds !== undefined) return Date.now() / 1000 + Number(seconds)
  return value.replace(/^\$(request|conversation|row|operation)$/, (_, name: keyof Placeholders) => ids[name])
}
