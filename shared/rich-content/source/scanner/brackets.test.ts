/*
 * Compares Brackets with two slow functions that read the text forward anew from each place. The
 * random scraps mix brackets, quotes and backslashes, so searches also begin inside quoted text.
 */
import * as fc from 'fast-check'
import { expect, test } from 'vitest'
import { HUNT, textsOf } from '../../testing/scraps'
import { Brackets } from './brackets'

// biome-ignore format: a list of scraps reads better in rows
const SCRAPS = [
  '{', '}', '[', ']', '"', '\\', ',', ':', ' ', '\n', '-1.5e3', '01', '"a"', '"a":', '{"a":', '"__kind":', '"\\u005f_kind":',
  'true', '\\"', '\\\\"', '{"__kind":"b"}',
]

/** The brackets outside quotes, with their places. */
function* bracketsOf(text: string, from = 0): Generator<[bracket: string, at: number]> {
  let isQuoted = false
  for (let at = from; at < text.length; at++) {
    const char = text.charAt(at)
    // A backslash escapes only inside quotes, so outside them \" still opens a quoted text.
    if (char === '"') isQuoted = !isQuoted
    else if (isQuoted && char === '\\') at++
    else if (!isQuoted && '{}[]'.includes(char)) yield [char, at]
  }
}

function plainEnd(text: string, from: number): number {
  const open: string[] = []
  for (const [bracket, at] of bracketsOf(text, from)) {
    if (bracket === '{' || bracket === '[') open.push(bracket === '{' ? '}' : ']')
    else if (open.pop() !== bracket) return -1
    if (open.length === 0) return at + 1
  }
  return -1
}

/**
 * Only braces count here, and each line is read with fresh quotes. A depth below zero also ends
 * the search, so a lone } settles its own line.
 */
function plainBalancedLine(lines: readonly string[], line: number, from: number): number {
  let depth = 0
  for (let below = line; below < lines.length; below++) {
    for (const [bracket] of bracketsOf(lines[below] ?? '', below === line ? from : 0)) {
      depth += bracket === '{' ? 1 : bracket === '}' ? -1 : 0
    }
    if (depth <= 0) return below
  }
  return -1
}

test('brackets pair from any place as if only that one had been asked for', async () => {
  await fc.assert(
    fc.property(textsOf(SCRAPS), (text) => {
      const lines = text.split('\n')
      // Each start is the length of the joined lines above plus one for the line break: the lines
      // a and b start at 0 and 2.
      const starts = lines.map((_, index) => lines.slice(0, index).join('\n').length + (index === 0 ? 0 : 1))
      const brackets = new Brackets(text, starts)
      for (const [line, start] of starts.entries()) {
        // The place right behind the last character is tried as well, where nothing is left to
        // count on the line.
        for (let at = start; at <= start + (lines[line]?.length ?? 0); at++) {
          expect(brackets.balancedLine(line, at)).toBe(plainBalancedLine(lines, line, at - start))
          if ('{['.includes(text[at] ?? 'a')) expect(brackets.endOf(at)).toBe(plainEnd(text, at))
        }
      }
    }),
    HUNT,
  )
})
