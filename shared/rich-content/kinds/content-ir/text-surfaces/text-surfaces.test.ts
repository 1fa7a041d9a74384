/*
 * Holds the text surfaces to tables of input and expected output, so that their differences show
 * side by side. The same unfinished or unreadable kinds go through lifting and inline labels,
 * which treat some of them differently. The cache of last answers is tested by counting calls to
 * the wrapped function.
 */
import { expect, test, vi } from 'vitest'
import { codeWrapJsonSpans } from './code-wrap'
import { inlineKindLabels } from './inline-labels'
import { withLastAnswers } from './last-answers'
import { liftKindJsonSpans } from './lift-spans'
import { summaryTitleOf } from './summary-title'

vi.spyOn(console, 'warn').mockImplementation(() => {})

/**
 * The brackets in the title show where Markdown signs are removed: lifted and inline labels say
 * "Week 1", the summary title keeps "Week [1]".
 */
const PLAN = '{"__kind":"study_plan","title":"Week [1]"}'
const UNREADABLE = 'Structured output could not be read'

// Plain JSON stays even when it is cut off, while escaped or broken JSON becomes a line.
test.for([
  [`a ${PLAN} b`, `a ${PLAN} b`],
  ['a {"__kind":"study_plan","ti', 'a {"__kind":"study_plan","ti'],
  [String.raw`a {"\_\_kind":"study_plan","title":"Week [1]"} b`, 'a **Week 1** · Study Plan b'],
  ['a {"__kind":"study_plan","b":1, and so on', 'a Study Plan and so on'],
  ['a {"__kind":null} b', `a ${UNREADABLE} b`],
  ['a {"__kind":1} b', 'a {"__kind":1} b'],
] as const)('for drawing, %j is lifted as %j', ([text, lifted]) => {
  expect(liftKindJsonSpans(text)).toBe(lifted)
})

/**
 * The pipe lets the same value serve for the table case, where it must stay unwrapped.
 */
const DICT = "{'__kind': 'a', 'b': 'c|d'}"
test.for([
  [`a ${DICT} b`, `a \`${DICT}\` b`],
  [`a \`code\` ${DICT} b`, `a \`code\` \`\`${DICT}\`\` b`],
  [`\`code\`\n\n\na ${DICT} b\n\n\`\`x\`\``, `\`code\`\n\n\na \`${DICT}\` b\n\n\`\`x\`\``],
  [`| ${DICT} |`, `| ${DICT} |`],
  [`<div>\n${DICT}`, `<div>\n${DICT}`],
  ["{'__kind': 'a',\n\n 'b': 1}", "{'__kind': 'a',\n\n 'b': 1}"],
  [`a ${PLAN} b`, `a ${PLAN} b`],
] as const)('for markdown, %j is %j', ([text, wrapped]) => {
  expect(codeWrapJsonSpans(text)).toBe(wrapped)
})

// Unlike lifting, this replaces plain JSON too, also when it is unfinished; only a value in code
// is left alone.
test.for([
  [`a ${PLAN} b`, 'a **Week 1** · Study Plan b'],
  [`\`${PLAN}\``, `\`${PLAN}\``],
  ['a {"__kind":"study_plan","b":1, and so on', 'a Study Plan and so on'],
  ['a {"__kind":"study_plan","ti', 'a Study Plan'],
  [String.raw`a {"\u005f_kind":"study_plan","ti`, 'a Study Plan'],
  ['a {"__kind":null} b', `a ${UNREADABLE} b`],
  ['', ''],
] as const)('on one line, %j is %j', ([text, label]) => {
  expect(inlineKindLabels(text)).toBe(label)
})

test.for<[string, string]>([
  ['', ''],
  [' a\n b ', 'a b'],
  [`${'word '.repeat(40)}`, `${'word '.repeat(17)}word…`],
  [`${'a'.repeat(88)}😀😀`, `${'a'.repeat(88)}…`],
  [PLAN, 'Study Plan · Week [1]'],
  [`\`\`\`json\n${PLAN}\n\`\`\``, 'Study Plan · Week [1]'],
  ['{"properties":{"__kind":{"const":"study_plan"}},"title":"T"}', 'Study Plan · T'],
  [`## **See** <b>this</b>\n${PLAN}`, 'See this'],
  ['{"__kind":"study_plan"}', 'Study Plan'],
  ['{"__kind":"a b', 'Result did not finish'],
])('the title of %j is %j', ([text, title]) => {
  expect(summaryTitleOf(text)).toBe(title)
})

test('an answer that has not begun comes back as it is', () => {
  const surfaces = [liftKindJsonSpans, codeWrapJsonSpans, inlineKindLabels, summaryTitleOf]
  // The summary title always gives a text, so it alone answers with an empty one.
  expect(surfaces.map((surface) => surface(undefined))).toEqual([undefined, undefined, undefined, ''])
})

test('the last sixteen answers are kept, in the order in which they were first made', () => {
  const answer = vi.fn((text: string) => text)
  const kept = withLastAnswers(answer)
  for (let index = 0; index < 16; index++) kept(`${index}`)
  // A repeated question is answered from memory, but doesn't make "0" any younger.
  kept('0')
  expect(answer).toHaveBeenCalledTimes(16)
  // The seventeenth text pushes out "0", the oldest made, so "1" is still known and the count
  // stays at 17.
  kept('16')
  kept('1')
  expect(answer).toHaveBeenCalledTimes(17)
  kept('0')
  expect(answer).toHaveBeenCalledTimes(18)
})
