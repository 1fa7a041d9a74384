import { type IrEnvelope, reuseIrEnvelope } from '../envelope'
import { irFingerprint } from '../fingerprint'
import { createKindParser, type KindParserOptions } from './kind-parser'
import { RegionNodeStore } from './region-store'

export interface BuildOptions extends Pick<KindParserOptions, 'schemas' | 'expectedRootKind'> {
  /** Answered itself when it was made from this very text. */
  readonly existing?: IrEnvelope | null | undefined
}

/** The envelope of a block's text, which holds the JSON of one value or the beginning of it. */
export function buildIrEnvelope(text: string, { existing, ...options }: BuildOptions): IrEnvelope {
  const known = reuseIrEnvelope(text, existing)
  if (known) return known
  const store = new RegionNodeStore()
  const parser = createKindParser({ ...options, onEvent: (event) => store.applyEvent(event) })
  parser.push(text)
  parser.end()
  return store.buildEnvelope(irFingerprint(text))
}
