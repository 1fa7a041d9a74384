import { codeAsItRuns } from '@quendal/kit/code-as-it-runs'
import { fieldOf } from '@quendal/kit/unknown-value'
import { type ArtifactProps, firstText } from '@quendal/rich-content/artifacts/data'
import { ReactCodeRunner } from '@quendal/rich-content/blocks/app-bindings/values'

/** A saved or streaming React component, run where the application can do that. */
export default function ReactArtifact({ raw, data, isStreamActive, ...place }: ArtifactProps) {
  const code = codeAsItRuns(firstText(data, fieldOf(data, 'code'), raw))
  if (code.trim() === '') return null
  const { conversationId, messageId, artifactId } = place
  return <ReactCodeRunner code={code} {...{ isStreamActive, conversationId, messageId, artifactId }} />
}
