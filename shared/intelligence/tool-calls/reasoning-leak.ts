/*
 * Looks through an answer once its run settles or ends, and records a diagnostic when the text
 * holds closing reasoning tags without an opening one. The request last reported is remembered for
 * each run, so the two closing events of one request don't report the same leak twice.
 */
import { strayReasoningClosers } from '@quendal/rich-content/thinking'
import type { FrameResult, RunFrameState } from '../frames/state'
import type { RunStore } from '../run/store'
import type { TurnStore } from '../turn/store'
import { recordChatDiagnostic } from './diagnostics'

const SAMPLE_LENGTH = 500

/** For which request of a run a leak was last reported. */
const reported = new WeakMap<RunStore, string>()

/** Reports a settled answer that closes a stretch of reasoning which it never opened. */
export function reportReasoningLeak(
  run: RunStore,
  message: TurnStore,
  events: FrameResult['run'],
  { requestId, conversationId }: RunFrameState,
): void {
  // Text is still growing before this, and a check on each delta would scan the whole answer
  // again.
  if (!events.some(({ type }) => type === 'settled' || type === 'ended')) return
  const request = requestId ?? ''
  if (reported.get(run) === request) return
  const { segments, text } = message.getSnapshot()
  // Finished segments come before the current text, so a tag in either is found.
  const answer = [...segments.map((segment) => segment.text), text].join('\n\n')
  const tags = strayReasoningClosers(answer)
  if (tags.length === 0) return
  // Set only after a tag was found: an answer that passes at "settled" is looked at again at
  // "ended".
  reported.set(run, request)
  recordChatDiagnostic({
    source: 'reasoning-leak',
    message:
      `A closing reasoning tag (${tags[0]}) arrived with no open reasoning region: the provider's reasoning wrapper is ` +
      'unbalanced. The tag was dropped from the answer. Look at how the backend keeps the reasoning state of each ' +
      'stream: it has to close every region once.',
    recoverable: true,
    ...(requestId !== null && { requestId }),
    ...(conversationId !== null && { conversationId }),
    raw: { tags, sample: answer.slice(0, SAMPLE_LENGTH) },
  })
}
