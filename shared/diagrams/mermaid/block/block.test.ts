/*
 * Checks the plain functions behind the diagram block with fixed values: the height limit, the
 * count and wording of layout issues, and the check of server data.
 */
import { expect, test } from 'vitest'
import { isMermaidServerData } from '../artifact/server-data'
import { inlineDiagramMaxHeight } from './frame-height'
import { layoutIssueCount, layoutIssueText } from './layout-issues'

test('how high a diagram may be', () => {
  // Full screen raises 320 to 900 but leaves 1000 as it is; a block that stands alone has no
  // limit.
  expect([
    inlineDiagramMaxHeight(320, false, false),
    inlineDiagramMaxHeight(320, false, true),
    inlineDiagramMaxHeight(320, true, true),
    inlineDiagramMaxHeight(1000, true, false),
  ]).toEqual([320, undefined, 900, 1000])
})

test('layout issues are counted, and said in words', () => {
  // One overlap, two texts out of bounds and one clipped text make 4; the empty entry adds
  // nothing.
  const count = layoutIssueCount({ overlaps: [1], outOfBounds: [1, 2], text: [{ clipped: true }, {}] })
  expect([count, undefined, 0, 1].map(layoutIssueText)).toEqual([
    '4 layout issues',
    undefined,
    undefined,
    '1 layout issue',
  ])
})

// Null is fine for `title` and `isValid`, but not for `diagramType`.
test.each([
  [{ source: 'a' }, true],
  [{ source: 'a', title: null, isValid: null, diagnostics: ['b'], diagramType: 'pie' }, true],
  [{ source: 'a', diagramType: null }, false],
  [{ source: 'a', diagnostics: ['b', 1] }, false],
  [{ title: 'a' }, false],
  [null, false],
])('%j is what the platform sends: %s', (value, isSound) => {
  expect(isMermaidServerData(value)).toBe(isSound)
})
