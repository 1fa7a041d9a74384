import { buildIrEnvelope } from '@quendal/content-ir/parser'
import { PARTIAL_KEY } from '@quendal/content-ir/partial-kind'
import type { Block } from '@quendal/rich-content/block'
import { kindRegistry } from '@quendal/rich-content/kinds/registries'

/** An artifact to try. Each file in `samples/` exports one, or a list of them. */
export interface ArtifactSample {
  readonly title: string
  /** The type of the block; `code` with the language `json` for a value of a kind. */
  readonly type: string
  readonly language?: string
  readonly content: string
  readonly metadata?: Readonly<Record<string, unknown>>
  /** What a canvas draws it as, where its block's type doesn't say that. */
  readonly canvasType?: string
}

const FILES = import.meta.glob<{ readonly default: ArtifactSample | readonly ArtifactSample[] }>('./samples/*.ts', {
  eager: true,
})

export const ARTIFACT_SAMPLES: readonly ArtifactSample[] = Object.values(FILES).flatMap((file) => file.default)

/** What the agent service says of a value while it arrives: its first part, as far as it can be read. */
function partialValue(content: string): Block['metadata'] {
  const { root } = buildIrEnvelope(content, { schemas: kindRegistry.resolver })
  if (!root.kind) return undefined
  const partial = { ...root, kindState: 'speculative', status: 'streaming', residue: null }
  return {
    [PARTIAL_KEY]: {
      v: 1,
      engine: 'py-block-detector',
      seq: content.length,
      state: 'partial',
      fingerprint: '',
      root: partial,
    },
  }
}

/** The block as it is in an answer, when so much of its text has arrived. */
export function blockOf({ type, language, content: whole, metadata }: ArtifactSample, content = whole): Block {
  const isArriving = content !== whole
  const isValue = type === 'code' && language === 'json'
  return {
    ...{ type, language, content, isStreamingBlock: isArriving },
    metadata: { ...metadata, ...(isArriving && isValue && partialValue(content)) },
  }
}
