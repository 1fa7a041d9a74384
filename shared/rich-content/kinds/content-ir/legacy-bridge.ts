import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import type { IrEnvelope } from './envelope'
import { valueFromEnvelope } from './envelope-value'

/** Makes the data that an older block type draws of a kind's envelope; nothing when it cannot. */
export type ToLegacyServerData = (envelope: IrEnvelope) => unknown

interface BridgeOptions {
  /** Also of a value that is still arriving. */
  readonly provisional?: boolean
  /** Also of a value that doesn't fit its schema. */
  readonly anyForm?: boolean
}

export function createLegacyBridge(
  kind: string,
  map: (value: unknown, envelope: IrEnvelope) => unknown,
  { provisional = false, anyForm = false }: BridgeOptions = {},
): ToLegacyServerData {
  const known = new WeakMap<IrEnvelope, unknown>()
  return (envelope) => {
    const { root } = envelope
    const isReady = root.status === 'complete' || (provisional && root.status === 'streaming')
    if (root.kind !== kind || (root.kindState === 'raw' && !anyForm) || !isReady) return undefined
    if (!known.has(envelope)) {
      known.set(envelope, nullIfThrown(() => map(valueFromEnvelope(envelope), envelope)) ?? undefined)
    }
    return known.get(envelope)
  }
}
