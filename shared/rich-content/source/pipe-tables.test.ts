/*
 * Checks how lines of markdown are read as pipe tables: indents, cells, delimiter rows, where a
 * table starts and ends, and which lines open HTML. The first tests run fixed cases, with whole
 * tables going through `firstTable`. The property test then builds random texts from `LINES` and
 * holds the answers of a shared line context against `PLAIN_WALKS`, which works every answer out
 * again from the lines and remembers nothing.
 */
import * as fc from 'fast-check'
import { expect, test } from 'vitest'
import { htmlStateAfter, isHtmlBlockStart, isPageStructureTag, NO_HTML } from './html-blocks'
import { indentWidth } from './indents'
import { createLineContext, isBlankLine, itemContentIndent, type LineContext } from './line-context'
import {
  containerIndentAt,
  findNextTableStart,
  findTableEnd,
  findTrailingTableStart,
  isPipeTableStart,
  isTableDelimiterRow,
  isTableHeaderAt,
  splitTableCells,
} from './pipe-tables'

// A tab runs to the next multiple of four columns, so the space before it adds nothing, while one
// behind it makes 5.
test.for([
  [' \ta', 4],
  ['\t a', 5],
  ['a\t', 0],
] as const)('%j is indented %i columns', ([line, width]) => {
  expect(indentWidth(line)).toBe(width)
})

// A lone pipe makes two empty cells: the first is dropped, the other stays because the row has a
// pipe. An empty row has none, so its single empty cell goes too.
test.for<[string, string[]]>([
  ['| a | b\\|c | |', ['a', 'b\\|c', '']],
  ['a|b', ['a', 'b']],
  ['|', ['']],
  ['', []],
  ['a\\', ['a\\']],
])('the cells of %j', ([row, cells]) => {
  expect(splitTableCells(row)).toEqual(cells)
})

test.for([
  ['|-|:-:|', true],
  ['-|-', true],
  ['---', false],
  ['|-|a|', false],
] as const)('%j is a delimiter row: %s', ([line, is]) => {
  expect(isTableDelimiterRow(line)).toBe(is)
})

/** The lines of the first table, by the tests that all readers share. */
function firstTable(text: string): string | undefined {
  const lines = text.split('\n')
  // Without a context handed in, each call makes its own, so no answer here leans on one for an
  // earlier line.
  const start = lines.findIndex((_, index) => isPipeTableStart(lines, index))
  return start === -1 ? undefined : lines.slice(start, findTableEnd(lines, start)).join('\n')
}

// In `- |-` both cells would pass as delimiters and the width fits, but the line begins a list
// item, and that reading wins.
test.for<[string, string, string | undefined]>([
  ['up to a blank line', '|a|b|\n|-|-|\nc\n\nd', '|a|b|\n|-|-|\nc'],
  ['up to a heading', 'a|b\n-|-\n# c', 'a|b\n-|-'],
  ['up to a line of code', '|a|\n|-|\n    |b|', '|a|\n|-|'],
  ['right under a paragraph', 'x\n|a|\n|-|', '|a|\n|-|'],
  ['in a list item', '- x\n\n  |a|\n  |-|\n  |b|', '  |a|\n  |-|\n  |b|'],
  ['of another width below its header', '|a|b|\n|-|-|-|', undefined],
  ['that goes on with an item', '- x\n|a|\n|-|', undefined],
  ['that goes on with a quote', '> x\n|a|\n|-|', undefined],
  ['in an open comment', '<!--\n|a|\n|-|', undefined],
  ['behind a closed comment', '<!--\n-->\n|a|\n|-|', '|a|\n|-|'],
  ['under a row that is a list item', 'a|b\n- |-', undefined],
  ['indented as code', '    |a|\n    |-|', undefined],
  ['behind a page tag', '<main>\n|a|\n|-|', '|a|\n|-|'],
  ['behind a block tag', '<div>\n|a|\n|-|', undefined],
])('a table %s', ([, text, table]) => {
  expect(firstTable(text)).toBe(table)
})

// No table gives the number of lines, as for `x`, `a`. In `a`, `- | -` the last line reads as a
// list item and stops the walk back at once, so a second walk starts above it and finds 0.
test.for<[string[], number]>([
  [['x', 'a | b', '- | -', '|c|'], 3],
  [['x', 'a | b', '--|--'], 1],
  [['x', '|a|'], 1],
  [['x', 'a'], 2],
  [['a', '- | -'], 0],
  [['|a|', ''], 2],
])('the table at the end of %j starts at line %i', ([lines, start]) => {
  expect(findTrailingTableStart(lines)).toBe(start)
})

// The check expects trimmed text, hence the false for ` <p>`.
test.for([
  ['<a href="b" c>', true],
  ['<a> b', false],
  ['</x >', true],
  ['<p x', true],
  ['<!DOCTYPE html>', true],
  ['<?php', true],
  [' <p>', false],
  ['<1>', false],
] as const)('%j opens a block of HTML: %s', ([line, opens]) => {
  expect(isHtmlBlockStart(line)).toBe(opens)
})

/** Walks up from each line anew. */
const PLAIN_WALKS: LineContext = {
  // Items whose content starts further right than the indent are passed over: with `- a` above `
  // - a`, an indent of 2 gives 2 and an indent of 4 gives 4.
  containerAbove(lines, from, indent) {
    for (const line of lines.slice(0, from + 1).toReversed()) {
      const item = itemContentIndent(line)
      if (item !== undefined && item <= indent) return item
      if (item === undefined && !isBlankLine(line) && indentWidth(line) === 0) return 0
    }
    return 0
  },
  // The state starts afresh below the last blank line and leaves out the line asked about. With no
  // blank line above, -1 + 1 starts the slice at 0.
  htmlStateAt(lines, index) {
    const first = lines.slice(0, index).findLastIndex((line) => isBlankLine(line)) + 1
    return lines.slice(first, index).reduce(htmlStateAfter, NO_HTML)
  },
  paragraphStartAbove(lines, from) {
    let start = -1
    for (let index = from; index >= 0; index--) {
      const line = lines[index] ?? ''
      // Must run before the item pattern, which would take `* * *` for a list item. It knows just
      // the openers in `LINES`; a new scrap such as `~~~` needs its branch here.
      const endsWalk = (text: string) => /^\s*(?:$|#|---|\* \* \*|```|<)/.test(text)
      if (endsWalk(line)) return start
      const item = /^\s*(?:[-*+]|\d+\.)(?:\s+|$)/.exec(line)
      // An item whose own text is no paragraph, such as `- # a`, isn't part of the one below it,
      // so the walk ends under it.
      if (item) return endsWalk(line.slice(item[0].length)) ? start : index
      start = index
      if (/^ {0,3}>/.test(line)) return start
    }
    return start
  },
}

// biome-ignore format: a list of scraps reads better in rows
const LINES = [
  '', ' ', 'a', '  a', '    a', '- a', '  - a', '    - a', '1. a', '   1. a', '-', '- # a', '- - a', '# a', '---', '* * *',
  '> a', '> - a', '```', '<!--', '-->', '<div>', '</div>', '<main>', '<b>', '|a|', '  |a|', '    |a|', '|-|', '  |-|',
]

test('a context answers as a walk up the lines would', async () => {
  await fc.assert(
    fc.property(fc.array(fc.constantFrom(...LINES), { maxLength: 12 }), (lines) => {
      // One context serves all lines in rising order, so an answer it wrongly carried over from an
      // earlier line would show.
      const context = createLineContext()
      for (const index of lines.keys()) {
        // The methods are taken off their object, so a context can't rely on `this`.
        const answers = ({ containerAbove, htmlStateAt, paragraphStartAbove }: LineContext) => [
          containerAbove(lines, index, 2),
          containerAbove(lines, index, 4),
          htmlStateAt(lines, index),
          paragraphStartAbove(lines, index),
        ]
        expect(answers(context)).toEqual(answers(PLAIN_WALKS))
        expect(containerIndentAt(lines, index)).toBe(containerIndentAt(lines, index, PLAIN_WALKS))
      }
      expect(findNextTableStart(lines)).toBe(lines.findIndex((_, index) => isTableHeaderAt(lines, index)))
    }),
    { seed: 1, numRuns: 1000 },
  )
})

test('a tag that gives a page its structure opens no block', () => {
  expect(['<main>', '</Main x', '<div>'].map(isPageStructureTag)).toEqual([true, true, false])
})
