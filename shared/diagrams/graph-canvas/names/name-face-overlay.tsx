/*
 * Lays a NameFace over a node's card and puts the name as a tooltip on the node's own element. The
 * overlay lets the pointer through, so a title inside it wouldn't appear on hover.
 */
import type { Node } from '@xyflow/react'
import { useEffect, useRef } from 'react'
import type { NodeKind } from '../kinds/kinds'
import { NameFace } from './name-face'

interface NameFaceOverlayProps {
  readonly node: Pick<Node, 'id' | 'type' | 'data' | 'width' | 'height' | 'measured'>
  readonly useName: NonNullable<NodeKind['useName']>
}

/** The box's name over its card, while the canvas shows map faces. */
export function NameFaceOverlay({ node, useName }: NameFaceOverlayProps) {
  // This is a hook of the node's kind, so it must run before the early return below, and in every
  // render.
  const name = useName(node)
  const width = node.width ?? node.measured?.width
  const height = node.height ?? node.measured?.height
  const face = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: Another size draws another face.
  useEffect(() => {
    const box = face.current?.closest('.react-flow__node')
    // A title that something else has set is left alone, and the cleanup then has nothing to
    // remove.
    if (!name || !box || box.hasAttribute('title')) return
    box.setAttribute('title', name)
    return () => box.removeAttribute('title')
  }, [name, width, height])
  // With no name or a size still missing or 0, nothing is drawn and the effect finds no element;
  // it runs again when the size arrives.
  if (!name || !width || !height) return null
  return (
    <div ref={face} className="pointer-events-none absolute top-0 left-0 z-1">
      <NameFace name={name} width={width} height={height} />
    </div>
  )
}
