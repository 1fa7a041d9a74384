import { type IrEnvelope, readIrEnvelope } from '@quendal/content-ir/envelope'
import { type KindRender, partialKindView } from '@quendal/content-ir/routes/binding'
import { applyIrKindRoute, resolveProvisionalKindRender } from '@quendal/content-ir/routes/kind-route'
import type { Block } from '@quendal/rich-content/block'
import { drawnArtifactDef } from '@quendal/rich-content/renderer/artifact-types'
import type { Holdable } from './hold'
import { firstKeySignal, isNotKind, withBrokenKind, withKindJson } from './kind-json'

type BlockGate =
  /** The kind's own view draws what has arrived of the value. */
  | { readonly kind: 'provisional'; readonly provisional: KindRender<Block> }
  | { readonly kind: 'loader'; readonly envelope: IrEnvelope }

/** How a block is shown now. */
export interface BlockGateDecision extends Holdable {
  /** With the value that its text holds. */
  readonly rawBlock: Block
  /** The same, as the view of its kind wants it. */
  readonly block: Block
  /** Nothing when the block itself is drawn. */
  readonly gate?: BlockGate
}

interface GateOptions {
  readonly isStreamActive: boolean
  /** The block is drawn inside the view of a half value, where no other loader may take its place. */
  readonly isSuppressed: boolean
}

function gateOf(rawBlock: Block, block: Block, { isStreamActive, isSuppressed }: GateOptions): BlockGate | undefined {
  const options = { streamActive: isStreamActive }
  if (!isSuppressed) {
    const provisional = resolveProvisionalKindRender(rawBlock, options)
    if (provisional) return { kind: 'provisional', provisional }
    const partial = partialKindView(rawBlock, options)
    if (partial) return { kind: 'loader', envelope: partial.envelope }
  }
  const signal = firstKeySignal(rawBlock)
  if (signal) return { kind: 'loader', envelope: signal }
  const envelope = readIrEnvelope(block.metadata)
  if (isSuppressed || !envelope?.root.kind) return undefined
  const isArriving = block.type === 'generic_structured' && envelope.root.status === 'streaming'
  const isArtifact = block.isStreamingBlock && block.serverData == null && drawnArtifactDef(block.type) !== undefined
  return isArriving || isArtifact ? { kind: 'loader', envelope } : undefined
}

const STAGES = { provisional: 2, loader: 1 } as const

export function decideGate(given: Block, options: GateOptions): BlockGateDecision {
  const { isStreamActive } = options
  const rawBlock = withKindJson(given, isStreamActive)
  const block = withBrokenKind(applyIrKindRoute(rawBlock), isStreamActive, applyIrKindRoute)
  const gate = gateOf(rawBlock, block, options)
  const content = given.content ?? ''
  return {
    rawBlock,
    block,
    content,
    ...(gate ? { gate, stage: STAGES[gate.kind] } : { stage: 0, notKind: isNotKind(given) }),
  }
}
