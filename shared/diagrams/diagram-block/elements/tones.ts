// Which colour each box and line has. Faces, lines, legends and paper all go by it.
import type { ACCENT_PRESETS } from '@quendal/design-system/accents'
import { ownValue } from '@quendal/kit/own-value'
import { type DiagramColor, nodeLookDefaults } from '@quendal/rich-content/figures/diagram-spec'
import type { Link } from '../../layouts/graph'

/** One of the design system's accents, by its id. */
export type Tone = (typeof ACCENT_PRESETS)[number]['id']

const COLOR_TONES: Readonly<Record<Exclude<DiagramColor, 'auto'>, Tone>> = {
  gray: 'slate',
  purple: 'purple',
  slate: 'slate',
  blue: 'blue',
  indigo: 'indigo',
  violet: 'violet',
  pink: 'pink',
  red: 'red',
  orange: 'orange',
  amber: 'amber',
  yellow: 'amber',
  green: 'green',
  teal: 'teal',
  cyan: 'cyan',
}

const DEPTH_TONES = ['blue', 'violet', 'teal', 'indigo', 'cyan', 'pink'] as const satisfies readonly Tone[]

const toneOfColor = (color: unknown): Tone | undefined =>
  typeof color === 'string' ? ownValue(COLOR_TONES, color) : undefined

export const toneOfNodeType = (nodeType: string | undefined): Tone | undefined =>
  nodeType === undefined ? undefined : toneOfColor(nodeLookDefaults({ diagramType: '', nodeType }).color)

interface ColoredNode {
  readonly id: string
  readonly color?: unknown
  readonly nodeType?: string
  readonly isGroup?: boolean
}

interface ColoredEdge extends Link {
  readonly id: string
  readonly color?: unknown
}

interface DiagramTones {
  readonly nodes: ReadonlyMap<string, Tone>
  /** By the ids that the lines came with. */
  readonly edges: ReadonlyMap<string, Tone>
}

/** How many lines lead from a beginning to each box. What is only reached in a circle counts as a beginning. */
export function layerDepths(ids: readonly string[], edges: readonly Link[]): ReadonlyMap<string, number> {
  const targets = new Map(ids.map((id) => [id, [] as string[]]))
  const entered = new Set<string>()
  for (const { source, target } of edges) {
    if (source === target || !targets.has(target)) continue
    const ofSource = targets.get(source)
    if (!ofSource) continue
    ofSource.push(target)
    entered.add(target)
  }
  const depths = new Map(ids.filter((id) => !entered.has(id)).map((id) => [id, 0]))
  // A map can grow while it is walked, and hands out what was added, in its order.
  for (const [id, depth] of depths) {
    for (const target of targets.get(id) ?? []) if (!depths.has(target)) depths.set(target, depth + 1)
  }
  for (const id of ids) if (!depths.has(id)) depths.set(id, 0)
  return depths
}

const isUncolored = ({ color }: { readonly color?: unknown }) => !color || color === 'auto' || color === 'gray'

/** Gray that everything has is no choice of anybody's. */
const chosenTone = (element: { readonly color?: unknown }, allUncolored: boolean) =>
  allUncolored && element.color === 'gray' ? undefined : toneOfColor(element.color)

export function assignDiagramTones(nodes: readonly ColoredNode[], edges: readonly ColoredEdge[]): DiagramTones {
  const ids = nodes.filter(({ isGroup }) => !isGroup).map(({ id }) => id)
  const depths = layerDepths(ids, edges)
  const outgoing = new Map<string, number>()
  const incoming = new Map<string, number>()
  for (const { source, target } of edges) {
    if (!depths.has(source) || !depths.has(target)) continue
    outgoing.set(source, (outgoing.get(source) ?? 0) + 1)
    incoming.set(target, (incoming.get(target) ?? 0) + 1)
  }

  const byPlace = (id: string): Tone => {
    const leaving = outgoing.get(id) ?? 0
    const arriving = incoming.get(id) ?? 0
    if (leaving > 0 && arriving === 0) return 'emerald'
    if (arriving > 0 && leaving === 0) return 'rose'
    if (leaving >= 2) return 'amber'
    return DEPTH_TONES[(depths.get(id) ?? 0) % DEPTH_TONES.length] ?? DEPTH_TONES[0]
  }
  const noNodeColored = nodes.every(isUncolored)
  const nodeTones = new Map(
    nodes.map((node) => {
      const chosen = chosenTone(node, noNodeColored)
      return [node.id, chosen ?? (node.isGroup ? 'slate' : (toneOfNodeType(node.nodeType) ?? byPlace(node.id)))]
    }),
  )
  const noEdgeColored = edges.every(isUncolored)
  const edgeTones = new Map(
    edges.map((edge) => [edge.id, chosenTone(edge, noEdgeColored) ?? nodeTones.get(edge.source) ?? 'slate']),
  )
  return { nodes: nodeTones, edges: edgeTones }
}
