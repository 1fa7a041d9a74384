import { type Detector, island } from '../scanner'

const FORMATS = {
  yaml: { marker: '---', closers: ['---', '...'], line: /^(?:["'\w-][^:]*:(?:\s|$)|[ \t]|-\s|#)/ },
  toml: { marker: '+++', closers: ['+++'], line: /^\s*(?:[\w."-]+\s*=|\[|#)/ },
} as const

/** Settings on top of a document, between two lines of `---` or `+++`. */
export const frontMatter: Detector = (scanner) => {
  const first = scanner.lineText(0).replace(/^\ufeff/, '')
  const format = first === FORMATS.yaml.marker ? 'yaml' : first === FORMATS.toml.marker ? 'toml' : undefined
  if (!format) return undefined
  const { closers, line: looksRight }: { closers: readonly string[]; line: RegExp } = FORMATS[format]
  let isEmpty = true
  for (let line = 1; line < scanner.lineCount; line++) {
    const text = scanner.lineText(line)
    scanner.tick(text.length + 1)
    // Has to come before the pattern, which `---` itself would fail.
    if (closers.includes(text)) {
      return isEmpty ? undefined : island('front_matter', 0, scanner.contentEnd(line), { format })
    }
    if (scanner.lineIsBlank(line)) continue
    isEmpty = false
    if (looksRight.test(text)) continue
    // An open last line may still change, so a misfit there decides nothing yet.
    if (!scanner.isOpenTail(line)) return undefined
    break
  }
  return scanner.streaming ? scanner.openIsland('front_matter', 0, { format }) : undefined
}
