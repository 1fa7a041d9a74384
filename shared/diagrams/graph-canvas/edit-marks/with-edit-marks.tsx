/*
 * Wraps what draws a box so that a dashed ring lies over it while the box has an edit mark. The
 * wrapper looks the mark up by the box's id and passes its props on untouched. Colour and phase
 * come from the shared table of looks, the words from the mark's state.
 */
import type { NodeTypes } from '@xyflow/react'
import { type EditMark, editMarkLabel, MARK_LOOKS, useEditMark } from './marks'

/** What draws a box. */
export type NodeFace = NodeTypes[string]

/**
 * Keyed weakly, so a face that nobody uses any more can go together with its wrapper.
 */
const marked = new WeakMap<NodeFace, NodeFace>()

/** The same box, which also shows its edit mark. One face gives one component, since a canvas mounts another anew. */
export function withEditMarks(Face: NodeFace): NodeFace {
  const MarkedFace: NodeFace = marked.get(Face) ?? markedFace(Face)
  marked.set(Face, MarkedFace)
  return MarkedFace
}

const markedFace = (Face: NodeFace): NodeFace =>
  function MarkedFace(props) {
    const mark = useEditMark('node', props.id)
    // The face keeps its place whether or not there is a mark, so it holds its state when a mark
    // comes or goes.
    return (
      <>
        <Face {...props} />
        {mark && <MarkRing mark={mark} />}
      </>
    )
  }

function MarkRing({ mark }: { readonly mark: EditMark }) {
  const { color: stateColor, phase } = MARK_LOOKS[mark.state]
  // Stopping outweighs the state's own colour, for ring and words alike.
  const color = mark.stopping ? 'hsl(var(--muted-foreground))' : stateColor
  const words = editMarkLabel(mark)
  const title =
    mark.state === 'conflict' ? `${mark.actor?.label || 'Someone'} changed this too · your version is kept` : mark.label
  return (
    <div
      className="pointer-events-none absolute -inset-1 rounded-[10px] border-2 border-dashed"
      style={{ borderColor: color, opacity: mark.state === 'pending_remove' ? 0.6 : 1 }}
      title={title}
      aria-hidden={!words}
      data-graph-op-mark={mark.state}
      data-presence-phase={phase}
      data-presence-actor={mark.actor?.id}
    >
      {words && (
        // It takes the pointer, or the title would never show.
        <span
          className="pointer-events-auto absolute -top-2.5 right-2 whitespace-nowrap rounded-md px-1.5 text-[0.6875rem] text-background leading-[1.125rem]"
          style={{ backgroundColor: color }}
        >
          {words}
        </span>
      )}
    </div>
  )
}
