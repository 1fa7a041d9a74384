/*
 * Builds the registry that tells the canvas which component draws each kind of box and line in a
 * diagram. registerDiagramKinds keeps it in a global slot, and createDiagramKinds fills it. Kinds
 * of the diagram's own come first, then the notes and frames made by shared factories, then the
 * one kind of line.
 */
import { globalSlot } from '@quendal/kit/global-slot'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { makeFrameFace } from '../../graph-canvas/information/frame-face'
import { makeNoteFace } from '../../graph-canvas/information/note-face'
import { createKindRegistry, type KindRegistry } from '../../graph-canvas/kinds/create-kind-registry'
import type { NamedNode } from '../../graph-canvas/kinds/kinds'
import { GROUP_KIND } from '../../layouts/node-facts'
import { BOX_KINDS, DIAGRAM_EDGE_KIND } from '../elements/elements'
import { useInfoBehaviour } from '../flow/info-behaviour'
import { BoxFace } from './box-face'
import { DiagramEdge } from './diagram-edge'
import { drawnAnywhere } from './drawn-anywhere'
import { EntityFace } from './entity-face'
import { EventFace } from './event-face'
import { PersonFace } from './person-face'
import { SectionFace } from './section-face'
import { wordsIn } from './words'

/**
 * An empty label gives undefined instead of '', so a nameless box isn't taken for one whose name
 * is an empty text.
 */
const useName = ({ data }: NamedNode) => wordsIn(data.label) || undefined

function createDiagramKinds(): KindRegistry {
  const registry = createKindRegistry()
  registry.registerNodeKind({ type: BOX_KINDS.box, Card: drawnAnywhere(BoxFace), useName })
  registry.registerNodeKind({ type: BOX_KINDS.event, Card: drawnAnywhere(EventFace), useName })
  registry.registerNodeKind({ type: BOX_KINDS.entity, Card: drawnAnywhere(EntityFace), useName })
  registry.registerNodeKind({ type: BOX_KINDS.person, Card: drawnAnywhere(PersonFace) })
  // This face isn't wrapped in drawnAnywhere, because it passes its place on to FrameTitle.
  // Wrapped, its title would stay behind when the group is moved.
  registry.registerNodeKind({ type: GROUP_KIND, Card: SectionFace })
  // Both entries are hooks, handed over uncalled: they read React context, which can be done only
  // while a component renders.
  const info = { useBehaviour: useInfoBehaviour, useClassicFrame: () => !useUnifiedBlocks() }
  registry.registerNodeKind({ type: 'info.note', Card: makeNoteFace(info) })
  registry.registerNodeKind({ type: 'info.frame', Card: makeFrameFace(info) })
  registry.registerEdgeKind({ type: DIAGRAM_EDGE_KIND, Edge: DiagramEdge })
  return registry
}

/** How the boxes and lines of diagrams are drawn, once for all diagrams of the page. */
export const registerDiagramKinds = (): KindRegistry => globalSlot('quendal.diagram-block.kinds', createDiagramKinds)
