const OPENERS: Readonly<Record<string, string>> = { ']': '[', ')': '(' }

/** For each opening bracket of the line, round or square, where the one stands that closes it. */
function matchingBrackets(line: string): ReadonlyMap<number, number> {
  const matches = new Map<number, number>()
  const open: Readonly<Record<string, number[]>> = { '[': [], '(': [] }
  for (let at = 0; at < line.length; at++) {
    const sign = line.charAt(at)
    if (sign === '\\') at++
    else if (open[sign]) open[sign].push(at)
    else {
      const opener = open[OPENERS[sign] ?? '']?.pop()
      if (opener !== undefined) matches.set(opener, at)
    }
  }
  return matches
}

interface BracketedLink {
  readonly isPicture: boolean
  readonly start: number
  readonly words: string
  /** What stands between the round brackets. */
  readonly target: string
  /** Where the target starts, and where the link ends. */
  readonly targetStart: number
  readonly end: number
}

/** The links and pictures of the line, in which brackets may nest. */
export function bracketedLinks(line: string): BracketedLink[] {
  const links: BracketedLink[] = []
  if (!line.includes('](')) return links
  const matches = matchingBrackets(line)
  for (let at = line.indexOf('['); at !== -1; at = line.indexOf('[', at + 1)) {
    const close = matches.get(at) ?? -1
    const end = line[close + 1] === '(' ? matches.get(close + 1) : undefined
    if (close === -1 || end === undefined) continue
    const isPicture = line[at - 1] === '!'
    links.push({
      isPicture,
      start: isPicture ? at - 1 : at,
      words: line.slice(at + 1, close),
      target: line.slice(close + 2, end),
      targetStart: close + 2,
      end: end + 1,
    })
    at = end
  }
  return links
}
