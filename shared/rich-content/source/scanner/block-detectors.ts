/*
 * Decides which block construct, if any, begins at a place. The table pairs detectors with
 * conditions on the place; detectBlockUncached walks it in order, runs a detector only when its
 * conditions hold, and returns the first island. Several detectors share an opener such as < or >,
 * so their order in the table decides who gets a text that more than one would take.
 */
import { mkdocsAdmonition } from './constructs/admonition'
import { callout } from './constructs/callout'
import { blockComment } from './constructs/comment'
import { directive } from './constructs/directive'
import { attributeXml, xmlRegion } from './constructs/elements'
import { backtickFence, quotedJsonFence, tildeFence } from './constructs/fence'
import { footnoteDefinition } from './constructs/footnote'
import { frontMatter } from './constructs/front-matter'
import { genericXml, htmlBlock, htmlRoot } from './constructs/html'
import { bareJson } from './constructs/json'
import { mathBlock } from './constructs/math'
import { tree } from './constructs/tree'
import type { Detector, Island, Place, SourceScanner } from './scanner'

const MOST_INDENT = 3
const LIST_ITEM = /^\s*(?:[-*+]|\d{1,9}[.)])[ \t]/

/** Which lines, if they were indented, would go on with a list item above them. */
function listContinuations(scanner: SourceScanner): readonly boolean[] {
  // Entry n speaks about line n, judged from the lines above it, so the first is false and each
  // turn pushes the answer for the next line. For the three lines "- a", "" and "b" the list is
  // false, true, true, false: the blank line passes the answer on, and b ends it.
  const continues = [false]
  for (let line = 0; line < scanner.lineCount; line++) {
    const text = scanner.lineText(line)
    const goesOn = scanner.lineIsBlank(line) || /^[ \t]/.test(text)
    continues.push(LIST_ITEM.test(text) || (goesOn && (continues[line] ?? false)))
  }
  scanner.tick(scanner.text.length)
  return continues
}

/**
 * An unindented line is answered by lead alone, without asking for the table.
 */
const inListContinuation = (scanner: SourceScanner, { lead, line }: Place) =>
  lead > 0 && (scanner.table(listContinuations)[line] ?? false)

type Condition = (place: Place, scanner: SourceScanner) => boolean

const begins =
  (...openers: readonly string[]): Condition =>
  ({ body }) =>
    openers.some((opener) => body.startsWith(opener))

const isIndentedLittle: Condition = ({ lead }) => lead <= MOST_INDENT

const standsFree: Condition = (place, scanner) =>
  isIndentedLittle(place, scanner) && !inListContinuation(scanner, place)

/** Who is asked what begins at a place. The first one that finds an island wins. */
const ORDER: readonly (readonly [Detector, ...Condition[]])[] = [
  [frontMatter, ({ start }) => start === 0],
  [directive, begins('::'), standsFree],
  [mkdocsAdmonition, begins('!!!', '???'), ({ lead }) => lead === 0],
  [callout, begins('>'), standsFree],
  [quotedJsonFence, begins('>'), standsFree],
  [footnoteDefinition, begins('[^'), isIndentedLittle, ({ isTopLevel }) => isTopLevel],
  [backtickFence, begins('```')],
  [tildeFence, begins('~~~')],
  [mathBlock, begins('$$')],
  [attributeXml, begins('<')],
  [xmlRegion, begins('<')],
  [htmlRoot, begins('<')],
  [genericXml, begins('<')],
  [blockComment, begins('<!--')],
  [htmlBlock, begins('<')],
  [bareJson, begins('{')],
  [tree],
]

/** The island that begins at the place; nothing when a paragraph does. */
export function detectBlockUncached(scanner: SourceScanner, place: Place): Island | undefined {
  for (const [detect, ...conditions] of ORDER) {
    // The check stops at the first condition that fails, so the opener is compared before
    // standsFree may need the list table.
    const found = conditions.every((holds) => holds(place, scanner)) ? detect(scanner, place) : undefined
    if (found) return found
  }
  return undefined
}
