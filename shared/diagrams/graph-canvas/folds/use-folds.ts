import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import type { Edge, Node } from '@xyflow/react'
import { useEffect, useMemo, useState } from 'react'
import { isFrameLike } from '../canvas/drawn'
import { rememberedView, rememberView } from '../canvas/view-memory'
import { computeFolds } from './compute-folds'
import { branchDepths, foldedForLevels, levelCountOf } from './depths'
import type { FoldControls } from './fold-controls'
import type { FoldState } from './fold-state'

export interface FoldOptions {
  /** Whether branches can be folded. They can unless this is false. */
  readonly foldable?: boolean
  /** The folded boxes, where the host decides. */
  readonly folded?: readonly string[]
  /** `pressed` is the box whose own button it was. */
  onFoldedChange?(folded: readonly string[], pressed?: string): void
  onFoldControls?(controls: FoldControls): void
  /** The lines along which branches hang together. A line whose data says `across` never makes a branch. */
  foldsAlong?(edge: Edge): boolean
  /** Whether the graph is fitted again after each fold. It is unless this is false. */
  readonly refitOnFold?: boolean
}

interface FoldsOf extends FoldOptions {
  readonly nodes: readonly Node[]
  readonly edges: readonly Edge[]
  readonly sessionId: string | undefined
}

export interface Folds {
  readonly state: FoldState
  readonly controls: FoldControls
  /** The boxes below each box. */
  readonly childrenOf: ReadonlyMap<string, readonly string[]>
  toggle(id: string): void
  /** Another number after each fold that the view should follow. */
  readonly refitKey: number
}

const NONE: readonly string[] = []

/** What of a graph decides its folds, as one text: boxes that only move leave it alone. */
const structureOf = (
  nodes: readonly Node[],
  edges: readonly Edge[],
  foldsAlong: (edge: Edge) => boolean = () => true,
): string =>
  JSON.stringify([
    nodes.map((node) => [node.id, isFrameLike(node)]),
    edges.map((edge) => [edge.id, edge.source, edge.target, foldsAlong(edge), edge.data?.across === true]),
  ])

export function useFolds({
  nodes,
  edges,
  sessionId,
  foldable = true,
  folded: controlled,
  onFoldedChange,
  onFoldControls,
  foldsAlong,
  refitOnFold = true,
}: FoldsOf): Folds {
  const [own, setOwn] = useState(() => rememberedView(sessionId).fold ?? NONE)
  const [refitKey, setRefitKey] = useState(0)
  const folded = controlled ?? own

  const structure = useMemo(
    () => structureOf(foldable ? nodes : [], edges, foldsAlong),
    [foldable, nodes, edges, foldsAlong],
  )
  const graph = useMemo(() => {
    const [boxes, lines] = JSON.parse(structure) as [[string, boolean][], [string, string, string, boolean, boolean][]]
    return {
      nodes: boxes.map(([id, isFrame]) => ({ id, isFrame })),
      edges: lines.map(([id, source, target, isAlong, isAcross]) => {
        return { id, source, target, isAlong, isBranch: isAlong && !isAcross }
      }),
    }
  }, [structure])
  const state = useMemo(
    () =>
      computeFolds({
        ...graph,
        folded: new Set(folded),
        isFoldable: ({ isFrame }) => !isFrame,
        isStructural: ({ isBranch }) => isBranch,
      }),
    [graph, folded],
  )
  const depths = useMemo(() => branchDepths(graph.nodes, graph.edges, ({ isBranch }) => isBranch), [graph])
  const childrenOf = useMemo(() => {
    const children = new Map(graph.nodes.map(({ id }): [string, string[]] => [id, []]))
    for (const { source, target, isAlong } of graph.edges) {
      if (isAlong && children.has(target)) children.get(source)?.push(target)
    }
    return children
  }, [graph])

  const fold = (next: readonly string[], pressed?: string) => {
    if (controlled === undefined) setOwn(next)
    rememberView(sessionId, { fold: next })
    onFoldedChange?.(next, pressed)
    if (refitOnFold) setRefitKey((key) => key + 1)
  }
  // The host keeps the controls for longer than one drawing.
  const latest = useLatestRef({ fold, state, depths })
  const levelCount = levelCountOf(depths)
  const foldedCount = state.folded.size
  const foldableCount = state.foldable.size
  const controls = useMemo(
    (): FoldControls => ({
      expandAll: () => latest.current.fold(NONE),
      collapseAll: () => latest.current.fold([...latest.current.state.foldable]),
      showLevels(count) {
        latest.current.fold(foldedForLevels(count, latest.current.state.foldable, latest.current.depths))
      },
      levelCount,
      foldedCount,
      foldableCount,
    }),
    [latest, levelCount, foldedCount, foldableCount],
  )
  useEffect(() => onFoldControls?.(controls), [onFoldControls, controls])

  return {
    state,
    controls,
    childrenOf,
    refitKey,
    toggle: (id) => fold(folded.includes(id) ? folded.filter((one) => one !== id) : [...folded, id], id),
  }
}
