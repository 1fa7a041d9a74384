import type { JobRunView } from '@quendal/applets/contract'
import { RunQuestion } from '@quendal/applets/kit/layouts/run-question'
import { Button } from '@quendal/design-system/control-button'
import { jsonOf } from '@quendal/kit/unknown-value'
import { RichContent } from '@quendal/rich-content/rich-content/rich-content'
import { useEffect, useMemo, useRef, useState } from 'react'
import { drawnValuesIn } from '../../applets/jobs/typed-value'
import { KindValue } from '../../content-host/kind-value'
import { firstSentence } from './first-sentence'
import { withHalfRowApart } from './half-row'
import { RunStatusLine } from './run-line'

const HEARD_WITHIN_MS = 1000

/** What screen readers say when the run ends: how its answer begins, which itself is then read at leisure. */
function useAnswerSaid({ status, text }: JobRunView): string {
  const [said, setSaid] = useState('')
  const before = useRef(status)
  // Whoever has answered the run's question would else take its end for the same one again.
  const asking = useRef('')
  useEffect(() => {
    if (status === 'needs_input') asking.current = text
  }, [status, text])
  // biome-ignore lint/correctness/useExhaustiveDependencies: the text is whole when the run ends.
  useEffect(() => {
    const isNews = before.current !== 'done'
    before.current = status
    const answer = text.startsWith(asking.current) ? text.slice(asking.current.length) : text
    if (status === 'done' && isNews) setSaid(firstSentence(answer) || 'Done')
  }, [status])
  // It counts from when it is drawn, which a large answer can hold up for long.
  useEffect(() => {
    const over = said === '' ? undefined : setTimeout(() => setSaid(''), HEARD_WITHIN_MS)
    return () => clearTimeout(over)
  }, [said])
  return said
}

/** A run: how far it is, and below that all that it has brought so far. */
export function RunView({ view }: { view: JobRunView }) {
  const { ref, status, text, result, error, retry, retryLabel } = view
  const isRetried = status === 'error' && retry !== undefined
  const place = { conversationId: ref?.conversationId || undefined, messageId: ref?.requestId }
  const isArriving = status === 'running'
  const said = useAnswerSaid(view)
  const isInText = useMemo(() => {
    const value = result && jsonOf(result)
    return value !== null && drawnValuesIn(text).some((drawn) => jsonOf(drawn) === value)
  }, [text, result])
  const drawn = status === 'error' ? withHalfRowApart(text) : text
  return (
    <div className="flex min-w-0 flex-col gap-2">
      {/* Its end is where the answer's copy controls come. */}
      <div className="pe-14">
        <RunStatusLine view={isRetried ? { ...view, error: null } : view} />
      </div>
      {said && (
        <p role="status" className="sr-only">
          {said}
        </p>
      )}
      {text && (
        // Its parts say of themselves what they will be, which is none of the answer.
        <div aria-busy={isArriving || undefined} className="min-w-0">
          <RichContent level="full" source={drawn} isStreaming={isArriving} {...place} />
        </div>
      )}
      {result && !isInText && <KindValue kind={result.__kind} value={result} {...place} />}
      <RunQuestion view={view} />
      {isRetried && (
        <div className="flex min-w-0 flex-wrap items-center gap-2">
          <Button variant="outline" size="sm" onClick={() => void retry()}>
            {retryLabel ?? 'Try again'}
          </Button>
          {/* Behind a long answer, nobody would look for the reason above it. */}
          <span className="wrap-anywhere min-w-0 text-footnote text-muted-foreground">{error?.message}</span>
        </div>
      )}
    </div>
  )
}
