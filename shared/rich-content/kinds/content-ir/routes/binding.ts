import { globalSlot } from '@quendal/kit/global-slot'
import { parseJson } from '@quendal/kit/parse-json'
import { kindOfValue } from '@quendal/rich-content/kind-key'
import { IR_KEY, type IrEnvelope, irEnvelopeFromValue, readIrEnvelope } from '../envelope'
import { isPartialMarker, PARTIAL_KEY, type PartialKindMarker, readPartialKind } from '../partial-kind'
import type { IrRouteEnv, RoutableBlock } from './environment'
import { routeBlock } from './route-block'

export interface KindRender<Block> {
  readonly block: Block
  readonly kind: string
  /** The number of the marker that it was made from. */
  readonly seq: number
  readonly envelope: IrEnvelope
}

interface StreamOptions {
  readonly streamActive?: boolean | undefined
}

/** Marks a block that was made from the first part of a value. */
const PROVISIONAL_KEY = '__ir_provisional'

const unsafeKinds = () => globalSlot('quendal.content-ir.partial-unsafe-kinds', () => new Set<string>())

/** The kind's component cannot draw a value that is still arriving. It isn't tried again in this page. */
export function markKindPartialUnsafe(kind: string): void {
  unsafeKinds().add(kind)
}

export const isPartialReadyKind = (kind: string | null | undefined): boolean =>
  Boolean(kind) && !unsafeKinds().has(kind ?? '')

/** The kind that a block is going to be of, with what has arrived of its value. */
export function partialKindView(
  { metadata }: RoutableBlock,
  { streamActive }: StreamOptions = {},
): { readonly kind: string; readonly envelope: IrEnvelope } | null {
  const marker = streamActive === false ? null : readPartialKind(metadata)
  if (!isPartialMarker(marker) || isComplete(metadata)) return null
  return { kind: marker.root.kind, envelope: partialEnvelope(marker) }
}

const isComplete = (metadata: unknown) => readIrEnvelope(metadata)?.root.status === 'complete'

const partialEnvelope = ({ fingerprint, root }: PartialKindMarker & { readonly state: 'partial' }): IrEnvelope => ({
  v: 1,
  engine: 'py-block-detector',
  fingerprint,
  root,
})

export type IrRouteBinding = ReturnType<typeof createIrRouteBinding>

/** Routing with one set of registries. Blocks of the owned types are never drawn by somebody else. */
export function createIrRouteBinding(
  env: IrRouteEnv,
  { ownedTypes = [] }: { readonly ownedTypes?: readonly string[] } = {},
) {
  const applyIrKindRoute = <Block extends RoutableBlock>(block: Block): Block =>
    ownedTypes.includes(block.type) ? block : routeBlock(env, block)

  /** The block with this envelope in place of its marker, as the kind's component draws it; nothing when none does. */
  function routedWith<Block extends RoutableBlock>(
    { serverData: _, ...block }: Block,
    envelope: IrEnvelope,
    more: object = {},
  ): Block | null {
    const { [PARTIAL_KEY]: _marker, ...metadata } = block.metadata ?? {}
    const prepared = { ...block, metadata: { ...metadata, [IR_KEY]: envelope, ...more } } as unknown as Block
    const routed = applyIrKindRoute(prepared)
    return routed === prepared ? null : routed
  }

  return {
    applyIrKindRoute,
    isPartialReadyKind,

    /** The data that an older block type draws of a stored value. */
    kindServerDataFromStoredValue(value: unknown): unknown {
      const kind = kindOfValue(value)
      if (!kind) return null
      const { toLegacyServerData } = env.kinds.getDefinition(kind) ?? {}
      return toLegacyServerData?.(irEnvelopeFromValue(value, kind)) ?? null
    },

    /** A block whose value is still arriving, drawn by the kind's own component. */
    resolveProvisionalKindRender<Block extends RoutableBlock>(
      block: Block,
      options?: StreamOptions,
    ): KindRender<Block> | null {
      const view = partialKindView(block, options)
      const marker = readPartialKind(block.metadata)
      if (!view || !marker || !isPartialReadyKind(view.kind)) return null
      const routed = routedWith(block, view.envelope, { [PROVISIONAL_KEY]: true })
      const needsServerData = Boolean(env.kinds.getDefinition(view.kind)?.toLegacyServerData)
      if (!routed || (needsServerData && routed.serverData == null)) return null
      return { block: routed, ...view, seq: marker.seq }
    },

    /** A block whose own text now holds the whole value. */
    resolveSupersededKindRender<Block extends RoutableBlock>(block: Block): KindRender<Block> | null {
      const marker = readPartialKind(block.metadata)
      if (marker?.state !== 'superseded' || isComplete(block.metadata)) return null
      const { kind, seq } = marker
      const value = parseJson(withoutFence(block.content ?? ''))
      if (kindOfValue(value) !== kind) return null
      const envelope = irEnvelopeFromValue(value, kind)
      const routed = routedWith(block, envelope)
      return routed && { block: routed, kind, seq, envelope }
    },
  }
}

function withoutFence(content: string): string {
  const text = content.trim()
  if (!text.startsWith('```') || !text.endsWith('```')) return text
  return text.slice(3, -3).replace(/^json/i, '').trim() || text
}
