import { isStructuredRunText, type RunState, runButtonSays } from '@quendal/kit/run-button'
import type { Job } from '../jobs/use-job'

type JobParts = Pick<Job, 'status' | 'text' | 'error' | 'save'>

const RUNNING = ['resolving', 'queued', 'running']

export const isRunning = ({ status }: Pick<Job, 'status'>) => RUNNING.includes(status)

function phaseOf({ status, text, save }: JobParts, isTakingLong: boolean): string | undefined {
  if (isTakingLong && isRunning({ status })) return 'still'
  switch (status) {
    case 'idle':
      return undefined
    case 'resolving':
      return 'starting'
    case 'queued':
      return 'queued'
    case 'running':
      return text.trim() ? 'streaming' : 'running'
    case 'needs_input':
      return 'waiting'
    case 'error':
      return 'failed'
    case 'done':
      return save ? { saving: 'saving', saved: 'saved', error: 'failed' }[save.status] : 'completed'
  }
}

const LONGEST_LINE = 80
/** So many characters are enough to see whether an answer is data. */
const LOOKED_AT = 1000

/** The newest words of an answer, which fit on the one line under the button while the text grows. */
function newestWords(text: string): string {
  if (isStructuredRunText(text.slice(0, LOOKED_AT))) return ''
  const line = text.slice(-LOOKED_AT).replace(/\s+/g, ' ').trim()
  if (line.length <= LONGEST_LINE && text.length <= LOOKED_AT) return line
  const end = line.slice(-LONGEST_LINE).replace(/^[\udc00-\udfff]/, '')
  return `…${end.slice(end.indexOf(' ') + 1)}`
}

/** What a job's button says under itself; nothing while there is nothing to say. */
export function jobPhase(
  job: JobParts,
  { isTakingLong, ...words }: Pick<RunState, 'label' | 'column'> & { readonly isTakingLong: boolean },
) {
  const phase = phaseOf(job, isTakingLong)
  if (!phase) return null
  const failure = job.save?.error ?? job.error
  return runButtonSays({ ...words, phase, error: failure?.message, text: newestWords(job.text) })
}
