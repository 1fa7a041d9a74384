import { type IrEnvelope, readIrEnvelope } from '@quendal/content-ir/envelope'
import { isPartialMarker, readPartialKind } from '@quendal/content-ir/partial-kind'
import type { BlockRendererProps } from '@quendal/rich-content/block'
import { useKindVersion } from '@quendal/rich-content/kinds/registries/use-kind-version'
import { useMemo, useState } from 'react'
import { type BlockGateDecision, decideGate } from './decision'
import { type HoldState, holdStep, NOTHING_HELD } from './hold'
import { withKindJson } from './kind-json'
import { useStaleRouteReport } from './stale-route'

/** The kind that a half value was drawn as. Its view stays when the value is whole. */
interface ProvisionalLineage {
  readonly generation: number
  readonly kind: string
  readonly envelope: IrEnvelope
}

interface GateState extends HoldState<BlockGateDecision> {
  readonly lineage?: ProvisionalLineage
}

export interface Gate {
  readonly decision: BlockGateDecision
  /** The views of the block start afresh with each. */
  readonly generation: number
  readonly lineage: ProvisionalLineage | undefined
  /** Of the block's value; empty when it has none. */
  readonly envelopeKind: string
}

function kindOf(metadata: unknown): string {
  const marker = readPartialKind(metadata)
  const ofMarker = isPartialMarker(marker) ? marker.root.kind : marker?.kind
  return readIrEnvelope(metadata)?.root.kind || ofMarker || ''
}

function lineageAfter({ lineage }: GateState, { generation, held }: HoldState<BlockGateDecision>) {
  if (held?.gate?.kind !== 'provisional') return lineage
  const { kind, envelope } = held.gate.provisional
  return lineage?.generation === generation && lineage.kind === kind ? lineage : { generation, kind, envelope }
}

/** How a block is shown now, while its answer arrives and afterwards. */
export function useGate(props: BlockRendererProps): Gate {
  const { block, isStreamActive = false, suppressLoadingGate: isSuppressed = false } = props
  const read = useMemo(() => withKindJson(block, isStreamActive), [block, isStreamActive])
  const envelopeKind = kindOf(read.metadata)
  const version = useKindVersion(envelopeKind)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the version tells that more is known of the kind.
  const decision = useMemo(
    () => decideGate(block, { isStreamActive, isSuppressed }),
    [block, isStreamActive, isSuppressed, version],
  )

  const [state, setState] = useState<GateState>(NOTHING_HELD)
  const held = holdStep<BlockGateDecision>(state, decision, {
    settled: !isStreamActive || block.isStreamingBlock === false,
    messageEnded: !isStreamActive,
    now: performance.now(),
  })
  const lineage = lineageAfter(state, held)
  if (!isSuppressed && (held !== state || lineage !== state.lineage)) setState({ ...held, lineage })

  const shown = isSuppressed ? decision : held.held
  useStaleRouteReport(shown.block)
  const { generation } = held
  return {
    decision: shown,
    generation: isSuppressed ? 0 : generation,
    lineage: !isSuppressed && lineage?.generation === generation ? lineage : undefined,
    envelopeKind: kindOf(shown.block.metadata) || envelopeKind,
  }
}
