// Words of people stand in a flowchart between brackets, quotes and bars, and in the middle of lines. A repair of the
// syntax around them must leave them as they are.

/** Stands for each letter of a label. No rule looks for it, and none takes it for a blank. */
const MASK = '\uE000'

const CLOSERS: Readonly<Record<string, string>> = { '[': ']', '(': ')', '{': '}' }

/** After `--`, `==` or `-.`, up to the rest of the line's arrow. */
const LINK_TEXT = /(?<![-=.<])(?:--|==|-\.)[ \t]([^-=.|"[\](){}<>]*)(?=--|==|\.-|->)/y
/** The shape `id>label]`. */
const FLAG_TEXT = /(?<=\w)>([^\][(){}"|>]*)(?=\])/y

/** Where the label ends that begins with the bracket at `start`: at its closing one, or with the line. */
export function closingIndex(line: string, start: number): number {
  const open: string[] = []
  const counts: Record<string, number> = { ']': 0, ')': 0, '}': 0 }
  for (let at = start; at < line.length; at++) {
    const letter = line[at] ?? ''
    const closer = CLOSERS[letter]
    if (letter === '"') {
      const end = line.indexOf('"', at + 1)
      if (end === -1) return line.length
      at = end
    } else if (closer) {
      open.push(closer)
      counts[closer] = (counts[closer] ?? 0) + 1
    } else if (counts[letter]) {
      // A bracket that was never closed ends with the one around it.
      for (let closed = open.pop(); closed; closed = open.pop()) {
        counts[closed] = (counts[closed] ?? 1) - 1
        if (closed === letter) break
      }
      if (open.length === 0) return at
    }
  }
  return line.length
}

/** The insides of the line's labels and quoted texts, as pairs of start and end. */
export function labelsOf(line: string): [start: number, end: number][] {
  const labels: [number, number][] = []
  let at = 0
  while (at < line.length) {
    const letter = line[at] ?? ''
    let end: number | undefined
    let start = at + 1
    if (CLOSERS[letter]) end = closingIndex(line, at)
    else if (letter === '"' || letter === '|') {
      const close = line.indexOf(letter, start)
      end = close === -1 ? line.length : close
    } else if (letter === '-' || letter === '=' || letter === '>') {
      const pattern = letter === '>' ? FLAG_TEXT : LINK_TEXT
      pattern.lastIndex = at
      const found = pattern.exec(line)
      if (found) {
        end = at + found[0].length
        start = end - (found[1]?.length ?? 0)
      }
    }
    if (end === undefined) at += 1
    else {
      labels.push([start, end])
      at = letter === '-' || letter === '=' ? end : end + 1
    }
  }
  return labels
}

/** Replaces what the pattern finds in the line, as if its labels were not there. */
export function replaceOutsideLabels(line: string, pattern: RegExp, replace: (found: string) => string): string {
  const pieces: string[] = []
  let copied = 0
  for (const [start, end] of labelsOf(line)) {
    pieces.push(line.slice(copied, start), MASK.repeat(end - start))
    copied = end
  }
  const masked = pieces.join('') + line.slice(copied)
  let rewritten = ''
  let done = 0
  for (const found of masked.matchAll(pattern)) {
    const end = found.index + found[0].length
    rewritten += line.slice(done, found.index) + replace(line.slice(found.index, end))
    done = end
  }
  return rewritten + line.slice(done)
}
