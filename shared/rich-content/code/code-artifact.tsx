import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { codeAsItRuns } from '@quendal/kit/code-as-it-runs'
import { isRecord } from '@quendal/kit/unknown-value'
import type { ArtifactProps } from '@quendal/rich-content/artifacts/data'
import { codeEditing, useBlockEdit } from '@quendal/rich-content/artifacts/fields'
import { CodeBlockWithContextAttach } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { Suspense } from 'react'

export type CodeArtifactProps = Pick<
  ArtifactProps,
  'raw' | 'data' | 'metadata' | 'isStreamActive' | 'conversationId' | 'messageId' | 'artifactId'
>

const textOr = (...values: readonly unknown[]): string => values.find((value) => typeof value === 'string') ?? ''

/** Saved or streaming code, always as its source. */
export default function CodeArtifact({ raw, data, metadata, artifactId, ...place }: CodeArtifactProps) {
  const { isStreamActive, conversationId, messageId } = place
  const fields = isRecord(data) ? data : {}
  const edit = useBlockEdit()
  return (
    <Suspense fallback={<OrvekMiniLoader />}>
      <CodeBlockWithContextAttach
        showSource
        code={codeAsItRuns(textOr(data, fields.code, raw))}
        language={textOr(fields.language, metadata?.language, 'text')}
        existingArtifactId={artifactId}
        {...{ isStreamActive, conversationId, messageId }}
        // A record names more than its code.
        {...codeEditing(isRecord(data) ? undefined : edit)}
      />
    </Suspense>
  )
}
