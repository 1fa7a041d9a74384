/*
 * Renders the arrangement hook to static markup and checks how many boxes stand unfolded at the
 * first render: a part of a large org chart where no change handler is given, and all of it where
 * there is one.
 */
import { normalizeDiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import type { DiagramFlowProps } from './props'
import { useArrangedDiagram } from './use-arranged-diagram'

const people = Array.from({ length: 60 }, (_, at) => ({ id: `person${at}` }))
/**
 * `at` 0 to 3 give person0 as the source of person1 to person4, and `at` 4 gives person1 as that
 * of person5. The five boxes expected below match person0 with its four.
 */
const edges = people.slice(1).map(({ id }, at) => ({ source: `person${Math.floor(at / 4)}`, target: id }))
const chart = normalizeDiagramSpec({ type: 'orgchart', nodes: people, edges })

function OpeningBoxes(props: Pick<DiagramFlowProps, 'onDiagramChange'>) {
  const shown = { ...props, diagram: chart, frame: { current: null }, shownNodes: { current: [] } }
  const store = { read: () => undefined, write: () => {} }
  const openingSize = { width: 734, height: 598 }
  return useArrangedDiagram(shown as unknown as DiagramFlowProps, { store, openingSize, canAuthor: false }).unfolded
    .length
}

test.for([
  ['a part of a large org chart', undefined, 5],
  ['all of one that can be edited', () => {}, 60],
] as const)('a canvas opens %s', ([, onDiagramChange, count]) => {
  expect(renderToStaticMarkup(createElement(OpeningBoxes, { onDiagramChange }))).toBe(String(count))
})
