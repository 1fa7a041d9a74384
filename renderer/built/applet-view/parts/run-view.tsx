import type { JobRunView } from '@quendal/applets/contract'
import { RunQuestion } from '@quendal/applets/kit/layouts/run-question'
import { Button } from '@quendal/design-system/control-button'
import { jsonOf } from '@quendal/kit/unknown-value'
import { RichContent } from '@quendal/rich-content/rich-content/rich-content'
import { useMemo } from 'react'
import { typedValueIn } from '../../applets/jobs/typed-value'
import { KindValue } from '../../content-host/kind-value'
import { RunStatusLine } from './run-line'

/** A run: how far it is, and below that all that it has brought so far. */
export function RunView({ view }: { view: JobRunView }) {
  const { ref, status, text, result, error, retry } = view
  const isRetried = status === 'error' && retry !== undefined
  const place = { conversationId: ref?.conversationId || undefined, messageId: ref?.requestId }
  const isInText = useMemo(
    () => Boolean(result) && jsonOf(typedValueIn(text)?.value) === jsonOf(result),
    [text, result],
  )
  return (
    <div className="flex min-w-0 flex-col gap-2">
      <RunStatusLine view={isRetried ? { ...view, error: null } : view} />
      {text && <RichContent level="full" source={text} isStreaming={status === 'running'} {...place} />}
      {result && !isInText && <KindValue kind={result.__kind} value={result} {...place} />}
      <RunQuestion view={view} />
      {isRetried && (
        <div className="flex min-w-0 flex-wrap items-center gap-2">
          <Button variant="outline" size="sm" onClick={() => void retry()}>
            Try again
          </Button>
          {/* Behind a long answer, nobody would look for the reason above it. */}
          <span className="wrap-anywhere min-w-0 text-footnote text-muted-foreground">{error?.message}</span>
        </div>
      )}
    </div>
  )
}
