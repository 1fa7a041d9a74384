/*
 * Collects kinds of boxes and lines and turns them into the maps of components that React Flow
 * takes. Registering stores a kind and clears the map concerned; the next call for that map builds
 * and keeps it, so a canvas has to ask again to see a new kind. Types that begin with "info."
 * share the one node type "info", whose component picks a face by data.spec_type. Other boxes get
 * theirs from FaceCache, which adds map face or name, self-link chip and edit marks to the card.
 */
import { belowZoomFloor } from '@quendal/diagrams/layouts/viewports'
import type { EdgeTypes, NodeTypes } from '@xyflow/react'
import { type ComponentType, useContext } from 'react'
import { useSteppedZoom } from '../canvas/stepped-zoom'
import { DensityContext, SelfLinkedContext } from '../canvas/surroundings'
import { withEdgeEditMark } from '../edit-marks/with-edge-edit-mark'
import { type NodeFace, withEditMarks } from '../edit-marks/with-edit-marks'
import { ClosedFrameFace } from '../information/closed-frame-face'
import { behaviourIn } from '../information/face-options'
import { makeFrameFace } from '../information/frame-face'
import { makeNoteFace } from '../information/note-face'
import { PlaceholderInfoFace } from '../information/placeholder-info-face'
import { NameChipNode } from '../names/name-chip-node'
import { NameFaceOverlay } from '../names/name-face-overlay'
import type { EdgeKind, NodeKind } from './kinds'
import { SelfLinkChip } from './self-link-chip'

interface KindRegistryOptions {
  /** A hook: whether boxes show their map faces. They never do where it is left out. */
  readonly useShowsMapFace?: () => boolean
  /** Notes and frames have a face without being registered. */
  readonly builtInInfoFaces?: boolean
}

export interface KindRegistry {
  /** A later kind of the same type replaces the one before. */
  registerNodeKind(kind: NodeKind): void
  registerEdgeKind(kind: EdgeKind): void
  nodeKind(type: string): NodeKind | undefined
  /** The same map, with the same components, until another kind is registered: a canvas mounts new ones anew. */
  nodeTypes(): NodeTypes
  edgeTypes(): EdgeTypes
  markers(): readonly ComponentType[]
}

const INFO_TYPE = 'info'
/**
 * The dot matters: "info.note" is an information type, but plain "info" is not. A kind of that
 * name would take the place of InfoFace in nodeTypes.
 */
const isInfoType = (type: string) => type.startsWith(`${INFO_TYPE}.`)

/**
 * Made once here, because a component made during rendering would be mounted anew each time.
 */
const OpenFrameFace = makeFrameFace()

const useZoomedOut = () => belowZoomFloor(false, useSteppedZoom())

const FrameFace: NodeFace = (props) => {
  const { id, data } = props
  // Only true itself closes a frame; missing or other values leave it open.
  if (data.closed !== true) return <OpenFrameFace {...props} />
  const { readOnly, onChange } = behaviourIn(id, data)
  // Gives undefined for a frame that is read-only or has no onChange. Otherwise opening or closing
  // sends a patch such as { closed: false }.
  const useSetClosed = () => (readOnly ? undefined : onChange && ((closed: boolean) => onChange({ closed })))
  return <ClosedFrameFace {...props} closed={{ useZoomedOut, useSetClosed }} />
}

const BUILT_IN_INFO_FACES: ReadonlyMap<string, NodeFace> = new Map([
  ['info.note', makeNoteFace()],
  ['info.frame', FrameFace],
])

/** Knows how each kind of box and line is drawn, and makes of it what a canvas takes. */
export function createKindRegistry({
  useShowsMapFace = () => false,
  builtInInfoFaces = true,
}: KindRegistryOptions = {}): KindRegistry {
  const nodeKinds = new Map<string, NodeKind>()
  const edgeKinds = new Map<string, EdgeKind>()
  // A copy, so that a face registered here doesn't change the built-in ones of other registries.
  const infoFaces = new Map(builtInInfoFaces ? BUILT_IN_INFO_FACES : [])
  const faces = new FaceCache(useShowsMapFace)
  let nodeTypes: NodeTypes | undefined
  let edgeTypes: EdgeTypes | undefined

  // Looks the face up at each render, so the component under "info" stays the same when an
  // information kind is registered later.
  const InfoFace = withEditMarks(function InfoFace(props) {
    const Face = infoFaces.get(props.data.spec_type) ?? PlaceholderInfoFace
    return <Face {...props} />
  })

  return {
    registerNodeKind(kind) {
      // Only the Card of an information kind is kept, so nodeKind('info.note') gives undefined.
      if (isInfoType(kind.type)) infoFaces.set(kind.type, kind.Card)
      else nodeKinds.set(kind.type, kind)
      nodeTypes = undefined
    },
    registerEdgeKind(kind) {
      edgeKinds.set(kind.type, kind)
      edgeTypes = undefined
    },
    nodeKind: (type) => nodeKinds.get(type),
    nodeTypes() {
      nodeTypes ??= {
        [INFO_TYPE]: InfoFace,
        ...Object.fromEntries([...nodeKinds].map(([type, kind]) => [type, faces.of(kind)])),
      }
      return nodeTypes
    },
    edgeTypes() {
      edgeTypes ??= Object.fromEntries([...edgeKinds].map(([type, { Edge }]) => [type, withEdgeEditMark(Edge)]))
      return edgeTypes
    },
    // Kinds without a marker add nothing. Kinds that share a marker give it more than once.
    markers: () => [...edgeKinds.values()].flatMap(({ marker }) => marker ?? []),
  }
}

/** Gives a kind one component, also when it is registered again with the same parts. */
class FaceCache {
  /**
   * Keyed first by Card, then by the other part that decides the look. The keys are weak, so the
   * cache alone doesn't keep unused parts in memory.
   */
  readonly #faces = new WeakMap<NodeFace, WeakMap<object, NodeFace>>()
  /**
   * The same parts make a different component when rows show their own self-links, so those need a
   * separate cache.
   */
  readonly #ownSelfLinks = new WeakMap<NodeFace, WeakMap<object, NodeFace>>()

  constructor(private readonly useShowsMapFace: () => boolean) {}

  of(kind: NodeKind): NodeFace {
    const cache = kind.rowSelfLinks ? this.#ownSelfLinks : this.#faces
    const ofCard = cache.get(kind.Card) ?? new WeakMap<object, NodeFace>()
    cache.set(kind.Card, ofCard)
    // Follows the order in #build, where a MapFace leaves useName unused. Keep the two alike, or
    // one key could stand for different faces. A card A alone is kept under A and A, and with a
    // map face M under A and M.
    const other = kind.MapFace ?? kind.useName ?? kind.Card
    // The edit marks are added before caching, as wrapping makes a new component too. A useName
    // written inline at each registration would miss the cache.
    const face = ofCard.get(other) ?? withEditMarks(this.#build(kind))
    ofCard.set(other, face)
    return face
  }

  #build({ Card, MapFace, useName, rowSelfLinks }: NodeKind): NodeFace {
    const Face = MapFace
      ? mapFaced(Card, MapFace, this.useShowsMapFace)
      : useName
        ? named(Card, useName, this.useShowsMapFace)
        : Card
    // The chip goes around the finished face, so it shows under a map face or name chip as well.
    return rowSelfLinks ? Face : withSelfLink(Face)
  }
}

const mapFaced = (Card: NodeFace, MapFace: NodeFace, useShowsMapFace: () => boolean): NodeFace =>
  function MapFacedBox(props) {
    // Switching between the two mounts the other one anew, so state held inside a card is lost.
    return useShowsMapFace() ? <MapFace {...props} /> : <Card {...props} />
  }

const named = (Card: NodeFace, useName: NonNullable<NodeKind['useName']>, useShowsMapFace: () => boolean): NodeFace =>
  function NamedBox(props) {
    // All hooks run before the first return, so their order stays the same when the density
    // changes.
    const density = useContext(DensityContext)
    const showsMapFace = useShowsMapFace()
    const name = useName(props)
    const card = <Card {...props} />
    // A box with an empty name keeps its card, as a chip would have nothing to say.
    if (density === 'names' && name) {
      const { id, width, height, selected } = props
      return <NameChipNode id={id} name={name} card={card} width={width} height={height} selected={selected} />
    }
    // Here the card stays mounted and the overlay is added beside it, unlike in mapFaced.
    return (
      <>
        {card}
        {density === 'cards' && showsMapFace && <NameFaceOverlay node={props} useName={useName} />}
      </>
    )
  }

/** A line back to its own box isn't drawn, so the box says it. */
const withSelfLink = (Face: NodeFace): NodeFace =>
  function SelfLinkedBox(props) {
    const isLinked = useContext(SelfLinkedContext).has(props.id)
    // The chip hangs below the box and is positioned absolutely, so it doesn't change the box's
    // measured size.
    return (
      <>
        <Face {...props} />
        {isLinked && (
          <div className="absolute top-full left-0 mt-1 max-w-full rounded-md border bg-card px-1.5 py-0.5">
            <SelfLinkChip label="Itself" title="This leads back to itself" />
          </div>
        )}
      </>
    )
  }
