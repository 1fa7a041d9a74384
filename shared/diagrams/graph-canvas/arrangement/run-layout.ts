import { type ArrangeOptions, arrangeGraph } from '@quendal/diagrams/layouts/arrange/arrange-graph'
import type { Point } from '@quendal/diagrams/layouts/graph'
import { isGroupNode, isInfoFrame } from '@quendal/diagrams/layouts/node-facts'
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import type { Edge, Node } from '@xyflow/react'
import type { MeasuredFrame } from '../view/frame'

/** Something for each box, by its id. */
export type ById<Value> = Readonly<Record<string, Value>> | ReadonlyMap<string, Value>

export interface LayoutResult {
  readonly places: ById<Point>
  /** The new sizes of groups and frames. */
  readonly sizes?: ById<{ readonly width: number; readonly height: number }>
  /** Whatever the host draws of its own layout. */
  readonly picture?: unknown
}

const isResult = (answer: LayoutResult | ById<Point>): answer is LayoutResult => {
  if (answer instanceof Map || !('places' in answer)) return false
  // A box may have the id "places" too. Then this is its place.
  return isRecord(answer.places) && !isFiniteNumber(answer.places.x)
}

/** A host's layout can answer the places alone. */
export const resultOf = (answer: LayoutResult | ById<Point>): LayoutResult =>
  isResult(answer) ? answer : { places: answer }

export async function arrangeByPreset(
  nodes: readonly Node[],
  edges: readonly Edge[],
  {
    frame,
    ...options
  }: Pick<ArrangeOptions, 'preset' | 'ports' | 'signal'> & { readonly frame: MeasuredFrame | undefined },
): Promise<LayoutResult> {
  const arranged = await arrangeGraph(nodes, edges, {
    ...options,
    infoFrames: true,
    frame: frame && { width: frame.w, height: frame.h },
  })
  const resized = arranged.flatMap((node) => {
    const { id, width, height } = node
    const hasSize = (isGroupNode(node) || isInfoFrame(node)) && width !== undefined && height !== undefined
    return hasSize ? [[id, { width, height }] as const] : []
  })
  return { places: new Map(arranged.map(({ id, position }) => [id, position])), sizes: new Map(resized) }
}
