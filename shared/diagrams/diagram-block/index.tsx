import type { DiagramNode, DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { nodeText } from '@quendal/rich-content/figures/diagram-spec'
import { useEffect, useMemo, useState } from 'react'
import { layoutDiagram } from '../layouts/diagram-layout'
import type { GraphNode } from '../layouts/graph'
import { boundsOf } from '../layouts/measures'
import { absoluteBox, GROUP_KIND, groupsFirst, nodesById } from '../layouts/node-facts'

export interface InteractiveDiagramBlockProps {
  readonly diagram: DiagramSpec
  readonly taskId?: string
  readonly messageId?: string
  readonly conversationId?: string
  readonly artifactId?: string
  readonly blockIndex?: number
  /** In a tab of the canvas it has all of the height. */
  readonly presentation?: 'card' | 'workspace'
}

const BOX = { width: 200, height: 64 }
const MARGIN = 16

const graphNode = (node: DiagramNode): GraphNode => ({
  ...(node.isGroup ? {} : BOX),
  ...node,
  type: node.isGroup ? GROUP_KIND : undefined,
  data: { generation: node.generation },
})

/** A diagram that arranges itself: plain boxes and lines, which can be read and scrolled. */
export default function InteractiveDiagramBlock({ diagram, presentation = 'card' }: InteractiveDiagramBlockProps) {
  const given = useMemo(() => diagram.nodes.map(graphNode), [diagram])
  const [arranged, setArranged] = useState<{ readonly of: DiagramSpec; readonly nodes: readonly GraphNode[] }>()
  useEffect(() => {
    const controller = new AbortController()
    const edges = diagram.edges.map((edge) => ({ ...edge, data: { relationship: edge.relationship } }))
    layoutDiagram(given, edges, { ...diagram.layout, type: diagram.type, signal: controller.signal }).then(
      (nodes) => setArranged({ of: diagram, nodes }),
      (failure) => {
        // The boxes then stand where the diagram itself puts them.
        if (!controller.signal.aborted) console.warn('[diagrams] A diagram could not be arranged.', failure)
      },
    )
    return () => controller.abort()
  }, [diagram, given])

  const nodes = groupsFirst(arranged?.of === diagram ? arranged.nodes : given)
  const byId = nodesById(nodes)
  const boxes = new Map(nodes.map((node) => [node.id, absoluteBox(node, byId)]))
  const { x, y, width, height } = boundsOf([...boxes.values()])
  const centreOf = (id: string) => {
    const box = boxes.get(id)
    return box && { x: box.x + box.width / 2, y: box.y + box.height / 2 }
  }
  return (
    <section
      aria-label={diagram.title ?? 'Diagram'}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: Whoever has no pointer scrolls it by the arrow keys.
      tabIndex={0}
      className="overflow-auto rounded-lg border bg-card"
      style={{ height: presentation === 'workspace' ? '100%' : undefined, maxHeight: '37.5rem' }}
    >
      <div className="relative" style={{ width: width + 2 * MARGIN, height: height + 2 * MARGIN }}>
        <svg
          className="absolute inset-0 stroke-muted-foreground"
          width="100%"
          height="100%"
          viewBox={`${x - MARGIN} ${y - MARGIN} ${width + 2 * MARGIN} ${height + 2 * MARGIN}`}
          aria-hidden
        >
          {diagram.edges.map(({ id, source, target }) => {
            const from = centreOf(source)
            const to = centreOf(target)
            return from && to && <line key={id} x1={from.x} y1={from.y} x2={to.x} y2={to.y} strokeWidth={1.5} />
          })}
        </svg>
        {nodes.map((node) => {
          const box = boxes.get(node.id)
          if (!box) return null
          return (
            <div
              key={node.id}
              dir="auto"
              title={nodeText(node)}
              className={
                node.type === GROUP_KIND
                  ? 'absolute truncate rounded-lg border border-dashed px-2 py-1 text-footnote text-muted-foreground'
                  : 'absolute grid place-items-center rounded-md border bg-background px-2 text-center text-callout'
              }
              style={{ left: box.x - x + MARGIN, top: box.y - y + MARGIN, width: box.width, height: box.height }}
            >
              <span className="line-clamp-3">{nodeText(node)}</span>
            </div>
          )
        })}
      </div>
    </section>
  )
}
