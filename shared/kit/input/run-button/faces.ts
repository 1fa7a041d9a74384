/*
 * Turns the state of a run into what its button says, its tone and the actions beside it.
 * `faceRules` takes the failure wording as its argument, and `runButtonSays` puts the server's
 * error through it before choosing a face by phase. A thrown value takes a way of its own, through
 * `runButtonThrownWords`.
 */
import type { FailureWords } from './failure-words'

export interface RunState {
  /**
   * Any string may come here: a phase without a case of its own gets the face "status unknown".
   */
  readonly phase: string
  readonly label?: string | null
  /** The failure as the server said it. */
  readonly error?: string | null
  /** What has streamed in so far. */
  readonly text?: string | null
  /** The column being saved. */
  readonly column?: string | null
  /** The run failed before the page was loaded again. */
  readonly afterReload?: boolean
}

/** What a run button says, and which actions it offers beside. */
interface RunButtonFace {
  readonly says: string
  readonly tone: 'busy' | 'plain' | 'danger'
  readonly retry: boolean
  readonly checkAgain: boolean
  readonly dismiss?: boolean
}

/** What a run button says in each phase. Uses nothing from outside but its argument: see `script.ts`. */
export function faceRules({ plainFailureReason, readableReason, readableError }: FailureWords) {
  const RUN_BUTTON_LABELS = {
    tryAgain: 'Try again',
    checkAgain: 'Check again',
    cancel: 'Cancel',
    confirm: 'Run',
    dismiss: 'Dismiss',
  } as const
  // Takes a straight apostrophe, a curly one or none.
  const RUN_IS_GONE = /can['’]?t be found any ?more|isn['’]?t yours to follow/i

  const plain = (says: string): RunButtonFace => ({ says, tone: 'plain', retry: false, checkAgain: false })
  const busy = (says: string): RunButtonFace => ({ ...plain(says), tone: 'busy' })
  const danger = (says: string): RunButtonFace => ({ ...plain(says), tone: 'danger', retry: true, dismiss: true })

  /** Whether streamed text is data, which a button does not show. */
  function isStructuredRunText(text: string | null | undefined): boolean {
    return /^(?:[{[]|`{3})|"(?:\\?_|\\u005[fF]){2}kind\\?"\s*:/.test(text?.trim() ?? '')
  }

  function failedSays(label: string, error: string, afterReload: boolean | undefined): string {
    // Comes before the label is looked at, so after a reload the sentence is the same with or
    // without one.
    if (afterReload) return `Last try didn't finish${error ? ` — ${error}` : '.'}`
    if (label) return error || `${label} failed.`
    return error ? `Failed: ${error}` : 'Failed'
  }

  function runButtonSays(run: RunState): RunButtonFace {
    const label = run.label?.trim() ?? ''
    const rawError = run.error?.trim() ?? ''
    // An empty error stays empty, which lets the cases below fall back on their shorter sentences.
    const error = readableError(rawError)
    const running = label ? `${label} is running` : 'Running'
    // Looks at the raw error, since the readable one may have lost the words: "run_id can't be
    // found any more" holds a machine name and would be replaced by a general sentence.
    switch (run.phase === 'failed' && RUN_IS_GONE.test(rawError) ? 'removed' : run.phase) {
      case 'starting':
        return busy('Starting…')
      case 'running':
        return busy(running)
      case 'queued':
        return busy('Queued')
      case 'streaming':
        // Data, blank text and no text at all each end in the words for a running run.
        return busy((!isStructuredRunText(run.text) && run.text?.trim()) || running)
      case 'saving':
        return busy(run.column ? `Saving to ${run.column}…` : 'Saving…')
      case 'saved':
        return plain('Saved')
      case 'waiting':
        return plain(error ? `Waiting for you: ${error}` : 'Waiting for you')
      case 'still':
        return { ...plain(`${label ? `${label} is still` : 'Still'} running on the server.`), checkAgain: true }
      case 'completed':
        return plain('Done')
      case 'stopped':
        return { ...plain('Stopped'), dismiss: true }
      case 'removed':
        return plain('This run was removed.')
      case 'failed':
        return danger(failedSays(label, error, run.afterReload))
      default:
        return plain(label ? `${label}: status unknown` : 'Status unknown')
    }
  }

  function runButtonThrownWords(label: string, thrown: unknown): string {
    // Asks for a `message` and not for an `Error`, so an error made in another window or context
    // is read as well.
    const words = typeof thrown === 'object' && thrown !== null && 'message' in thrown ? thrown.message : thrown
    // Uses `readableReason`, not `readableError`: where nothing readable is left, the sentence
    // below says so itself.
    const said = typeof words === 'string' && readableReason(words.trim())
    return said ? `${label} did not finish: ${said}` : `${label} did not finish. Nothing more was said.`
  }

  const runButtonChangedSince = (column: string) => `Not saved: ${column} changed since.`

  return {
    RUN_BUTTON_LABELS,
    isStructuredRunText,
    plainFailureReason,
    runButtonChangedSince,
    runButtonSays,
    runButtonThrownWords,
  }
}
