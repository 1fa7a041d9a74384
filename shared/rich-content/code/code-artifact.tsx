import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { isRecord } from '@quendal/kit/unknown-value'
import { CodeBlockWithContextAttach } from '@quendal/rich-content/app-bindings/artifacts'
import { Suspense } from 'react'

export interface CodeArtifactProps {
  raw?: string
  data?: unknown
  metadata?: Readonly<Record<string, unknown>>
  isStreamActive?: boolean
  conversationId?: string
  messageId?: string
  artifactId?: string
}

const textOr = (...values: readonly unknown[]) => values.find((value) => typeof value === 'string') ?? ''

/** Saved or streaming code, always as its source. */
export default function CodeArtifact({ raw, data, metadata, artifactId, ...passed }: CodeArtifactProps) {
  const fields = isRecord(data) ? data : {}
  return (
    <Suspense fallback={<OrvekMiniLoader />}>
      <CodeBlockWithContextAttach
        showSource
        code={textOr(data, fields.code, raw) as string}
        language={textOr(fields.language, metadata?.language, 'text') as string}
        existingArtifactId={artifactId}
        {...passed}
      />
    </Suspense>
  )
}
