/*
 * Checks that a vast diagram is cut for showing and stays whole for editing.
 */
import { parseDiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { expect, test } from 'vitest'
import { drawnPart } from './drawn-part'

test('a vast diagram is drawn in part, unless somebody edits it', () => {
  const nodes = Array.from({ length: 3000 }, (_, index) => ({ id: `n${index}`, parentId: 'n2999' }))
  const diagram = parseDiagramSpec(
    JSON.stringify({
      nodes,
      edges: [
        { source: 'n1', target: 'n2' },
        { source: 'n1', target: 'n2998' },
      ],
    }),
  )
  if (!diagram) throw new Error('It could not be read.')
  const part = drawnPart(diagram, false)
  // Of 3000 boxes n0 to n999 stay. Their parent n2999 and the line to n2998 fall away with the
  // rest.
  expect([part.nodes.length, part.edges.length, part.nodes[0]?.parentId]).toEqual([1000, 1, undefined])
  expect(drawnPart(diagram, true)).toBe(diagram)
})
