export type FrontMatterFormat = 'yaml' | 'toml'

interface FrontMatterSplit {
  readonly format: FrontMatterFormat
  /** The block with its two markers, up to and including the line break behind it. */
  readonly raw: string
  /** The lines between the markers. */
  readonly inner: string
  readonly body: string
}

const CLOSERS: Readonly<Record<string, { format: FrontMatterFormat; closers: readonly string[] }>> = {
  '---': { format: 'yaml', closers: ['---', '...'] },
  '+++': { format: 'toml', closers: ['+++'] },
}

const withoutReturn = (line: string) => (line.endsWith('\r') ? line.slice(0, -1) : line)

/** Cuts the block of properties off the top of a text; nothing when there is none, or when it isn't closed. */
export function splitFrontMatter(text: string): FrontMatterSplit | undefined {
  const openerEnd = text.indexOf('\n')
  if (openerEnd === -1) return undefined
  const opener = withoutReturn(text.slice(0, openerEnd)).replace(/^\ufeff/, '')
  const marker = Object.hasOwn(CLOSERS, opener) ? CLOSERS[opener] : undefined
  if (!marker) return undefined

  const innerStart = openerEnd + 1
  for (let start = innerStart; start <= text.length; ) {
    const feed = text.indexOf('\n', start)
    const end = feed === -1 ? text.length : feed
    if (marker.closers.includes(withoutReturn(text.slice(start, end)))) {
      const rawEnd = Math.min(end + 1, text.length)
      return {
        format: marker.format,
        raw: text.slice(0, rawEnd),
        inner: text.slice(innerStart, start).replace(/\r?\n$/, ''),
        body: text.slice(rawEnd),
      }
    }
    start = end + 1
  }
  return undefined
}

/** Whether a block of properties has begun that may still be closed. */
export function isFrontMatterOpen(text: string): boolean {
  return /^(?:---|\+\+\+)(?:\r?\n|$)/.test(text) && splitFrontMatter(text) === undefined
}

const PROPERTY_LINES: Readonly<Record<FrontMatterFormat, RegExp>> = {
  // An item of a numbered list may hold a colon too.
  yaml: /^(?!\d+[.)]\s)(?:[\p{L}\p{N}_"'][^:]*:(?:\s.*)?|[ \t].*|-(?:\s.*)?|#.*|)$/u,
  toml: /^(?:\s*(?:[\w."-]+\s*=.*|\[.*|#.*))?$/,
}

export const isPropertyLine = (line: string, format: FrontMatterFormat): boolean =>
  PROPERTY_LINES[format].test(withoutReturn(line))

/** What of a value is still open at a line's end: brackets, or a quote. */
interface OpenValue {
  readonly depth: number
  readonly quote: string
}

function openAfter(line: string, open: OpenValue): OpenValue {
  const isInside = open.depth > 0 || open.quote !== ''
  const value = isInside ? line : line.replace(/^[^:=]*[:=]\s*/, '')
  if (!isInside && !/^[[{"']/.test(value)) return open
  let { depth, quote } = open
  for (let at = 0; at < value.length; at++) {
    const char = value[at] ?? ''
    if (quote !== '') {
      if (char === '\\' && quote === '"') at++
      else if (char === quote) quote = ''
    } else if (char === '#' && /^\s?$/.test(value[at - 1] ?? '')) break
    else if ((char === '"' || char === "'") && !/\w/.test(value[at - 1] ?? '')) quote = char
    else if (char === '[' || char === '{') depth++
    else if (char === ']' || char === '}') depth--
  }
  return { depth: Math.max(depth, 0), quote }
}

/** Whether all lines are properties, or go on with the value of one. */
export function areProperties(
  lines: readonly string[],
  format: FrontMatterFormat,
  isProperty = (line: string, _index: number) => isPropertyLine(line, format),
): boolean {
  let open: OpenValue = { depth: 0, quote: '' }
  return lines.every((line, index) => {
    const goesOn = open.depth > 0 || open.quote !== ''
    open = openAfter(line, open)
    return goesOn || isProperty(line, index)
  })
}

/**
 * The block on top of the text, when it holds properties. A text may as well begin with a rule and have another one further
 * down; whoever leaves the block out when drawing would lose all words between them.
 */
export function splitProperties(text: string): FrontMatterSplit | undefined {
  const block = splitFrontMatter(text)
  return block && areProperties(block.inner.split('\n'), block.format) ? block : undefined
}
