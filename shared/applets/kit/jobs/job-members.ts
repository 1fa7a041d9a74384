import { globalSlot } from '@quendal/kit/global-slot'
import { ownValue } from '@quendal/kit/own-value'
import type { AppletChannel } from '../../contract'

const DRAW = 'draw the answer with <JobOutput job={job} />'
const RUNNING = 'job.status === "running"'

/** Hints for members that people and agents expect a job to have, though it has others. */
const HINTS: Readonly<Record<string, string>> = {
  output: `${DRAW} (its kind is job.result, its text job.text)`,
  data: "job.result (the answer's kind) or job.text",
  response: DRAW,
  reset: 'a new job.run(...) starts over; there is no reset',
  loading: RUNNING,
  isLoading: RUNNING,
  isRunning: RUNNING,
}

/** React, test tools and promises look for these on any object. */
const ASKED_OF_ALL = [
  'then',
  'toJSON',
  '$$typeof',
  'nodeType',
  'tagName',
  'asymmetricMatch',
  '@@__IMMUTABLE_ITERABLE__@@',
  '@@__IMMUTABLE_RECORD__@@',
]

const reported = () => globalSlot('quendal.applets.unknown-job-members', () => new Set<string>())

/**
 * The job, which reports when an applet reads a member that it doesn't have. Else the applet would wait for that member
 * without a word.
 */
export function guardJobMembers<Job extends object>(channel: AppletChannel, alias: string, job: Job): Job {
  function tell(member: string): void {
    const key = `${alias}.${member}`
    if (reported().has(key)) return
    reported().add(key)
    const hint = ownValue(HINTS, member)
    const members = Object.keys(job).sort().join(', ')
    const message = `useJob("${alias}").${member} does not exist${hint ? ` — ${hint}` : ''}. A job has: ${members}.`
    console.error(`[applets] ${message}`)
    channel.reportError({ code: 'unknown_job_member', message, retryable: false, where: `job(${alias}).${member}` })
  }
  return new Proxy(job, {
    get(target, member, receiver) {
      const isForeign =
        typeof member === 'string' && !(member in target) && !ASKED_OF_ALL.includes(member) && !/^(?:_|@@)/.test(member)
      if (isForeign) tell(member)
      return Reflect.get(target, member, receiver)
    },
  })
}
