import { inlineComment } from './constructs/comment'
import { inlineTag } from './constructs/elements'
import { inlineCode } from './constructs/inline-code'
import { inlineKind } from './constructs/json'
import { bracketMath, dollarMath } from './constructs/math'
import { citation, mediaReference, wikilink } from './constructs/references'
import { variable } from './constructs/variable'
import type { InlineDetector, Paragraph } from './paragraph'
import type { Island, SourceScanner } from './scanner'

interface InlineScan {
  readonly inlines: readonly Island[]
  /** The island that ended the paragraph, behind which nothing was read. */
  readonly breakIsland?: Island
  /** It is a closing tag whose opener never came. */
  readonly isOrphan?: true
}

/** Who is asked at each mark, in this order. */
const DETECTORS: Readonly<Record<string, readonly InlineDetector[]>> = {
  '\\': [bracketMath],
  '`': [inlineCode],
  $: [dollarMath],
  '{': [variable, inlineKind],
  '[': [wikilink, mediaReference],
  '!': [wikilink],
  '<': [inlineComment, citation, inlineTag],
}

/** Finds the islands inside the lines of a paragraph. */
export function scanInline(scanner: SourceScanner, from: number, to: number): InlineScan {
  const { text } = scanner
  const jsonBudget = scanner.holds('__kind', from, to) ? 4 * (to - from) + 65_536 : 0
  const paragraph: Paragraph = { from, to, jsonBudget }
  const end = Math.min(to, scanner.provisionalFrom)
  const inlines: Island[] = []
  let at = from
  while (at < end) {
    const char = text.charAt(at)
    let found: ReturnType<InlineDetector>
    for (const detect of DETECTORS[char] ?? []) {
      found = detect(scanner, at, paragraph)
      if (found) break
    }
    if (!found) at += char === '\\' ? 2 : 1
    else if ('to' in found) at = found.to
    else if ('island' in found) {
      inlines.push(found.island)
      at = found.island.end
    } else {
      scanner.tick(at - from)
      return 'breakIsland' in found ? { inlines, ...found } : { inlines }
    }
  }
  scanner.tick(at - from)
  return { inlines }
}
