import { IDLE_JOB } from '@quendal/applets/jobs/job-state'
import { AppletFrame } from '@quendal/applets/kit/frame/applet-frame'
import { JobButton } from '@quendal/applets/kit/job-button/job-button'
import { JobOutput } from '@quendal/applets/kit/jobs/job-output'
import { type Job, useJob } from '@quendal/applets/kit/jobs/use-job'
import { useRows } from '@quendal/applets/kit/rows/use-rows'
import { type PretendHost, pretendHost } from '@quendal/applets/kit/testing/pretend-host'
import { nap } from '@quendal/kit/nap'
import { useState } from 'react'
import { FRAME_OPTIONS } from '../../../../renderer/built/applet-view/frame-options'
import { Example } from '../../example'
import { LONG_NAME, work } from '../../samples'

export const title = 'Jobs of applets'

const ORDERS = [
  { name: 'Tea for Café Émile', note: '' },
  { name: 'Rye for Zest Catering', note: '' },
]
const WORDS = 'Thank you for your order. It leaves our house on Monday and is with you on Wednesday.'.split(' ')

/** Its jobs write word by word, as an agent does. */
function writingHost(): PretendHost {
  const host = pretendHost({ tables: { orders: ORDERS } })
  const { intelligence } = host.channel
  const start = intelligence.run
  intelligence.run = async (request) => {
    await work()
    const started = await start(request)
    if (started.ok) void write(started.data)
    return started
  }
  async function write(ref: { requestId: string }): Promise<void> {
    await work()
    for (const word of WORDS) {
      host.emitRun(ref, { type: 'text', delta: `${word} ` })
      await nap(120)
    }
    host.emitRun(ref, { type: 'result', envelope: null }, { type: 'status', status: 'completed' })
  }
  return host
}

function OrderNote({ id, name, note }: { id: string; name: string; note: string }) {
  const into = { source: 'orders', row: id, field: 'note' }
  const job = useJob('note', { keep: { into } })
  return (
    <li className="flex flex-col gap-1 py-3">
      <strong>{name}</strong>
      <span className="text-muted-foreground">{note || 'No note yet'}</span>
      <JobButton job={job} label="Write a note" variables={{ name }} into={into} column="Note" variant="outline" />
    </li>
  )
}

const Orders = () => (
  <ul className="max-w-prose divide-y">
    {useRows('orders').rows.map(({ _id, name, note }) => (
      <OrderNote key={_id} id={_id} name={String(name)} note={String(note)} />
    ))}
  </ul>
)

function Letter() {
  const job = useJob('note')
  return (
    <div className="flex flex-col gap-3">
      <JobButton job={job} label="Write a letter" />
      <JobOutput job={job} />
    </div>
  )
}

const answer = async () => ({ ok: true, data: null }) as const
const run = async () => ({ ok: true, data: { requestId: 'r', conversationId: 'c', mandateKey: 'k' } }) as const

const at = (state: Partial<Job>): Job => ({
  ...IDLE_JOB,
  ref: { requestId: crypto.randomUUID(), conversationId: 'c', mandateKey: 'k' },
  ...{ save: null, runs: [], kept: true, run, answer, retry: run, open: answer, rejoin: work },
  ...state,
})
const save = { source: 'orders', id: '1', field: 'note', error: null }
const failure = (message: string) => ({ code: 'run_failed', message, retryable: true })
const text = 'Dear Émile, your tea is on its way.'

const PHASES: Readonly<Record<string, Job>> = {
  'At rest': at({ ref: null }),
  Starting: at({ status: 'resolving' }),
  Queued: at({ status: 'queued' }),
  Running: at({ status: 'running' }),
  Streaming: at({ status: 'running', text }),
  'Waiting for an answer': at({ status: 'needs_input' }),
  'Saving its answer': at({ status: 'done', text, save: { ...save, status: 'saving' } }),
  Saved: at({ status: 'done', text, save: { ...save, status: 'saved' } }),
  'Not saved': at({
    status: 'done',
    text,
    save: { ...save, status: 'error', error: failure('Not saved: Note changed since.') },
  }),
  Done: at({ status: 'done', text }),
  Failed: at({ status: 'error', error: failure("Couldn't reach Quendal. Try again in a moment.") }),
  'A long text': at({ status: 'running', text: LONG_NAME }),
}

export default function AppletJobs() {
  const [host] = useState(writingHost)
  const [plain] = useState(pretendHost)
  return (
    <>
      <AppletFrame host={host.channel} renderRun={FRAME_OPTIONS.renderRun}>
        <Example
          title="An answer for each row"
          note="Run both at once, or type into the row's note meanwhile: each answer reaches its own row, and replaces nothing."
        >
          <Orders />
        </Example>
        <Example title="An answer to read">
          <Letter />
        </Example>
      </AppletFrame>
      <AppletFrame host={plain.channel} renderRun={FRAME_OPTIONS.renderRun}>
        <Example title="Each phase" className="grid grid-cols-1 items-start gap-6 sm:grid-cols-2 lg:grid-cols-3">
          {Object.entries(PHASES).map(([name, job]) => (
            <div key={name} className="flex min-w-0 flex-col gap-2">
              <span className="text-callout text-label-secondary">{name}</span>
              <JobButton job={job} label="Write a note" column="Note" />
              <JobOutput job={job} />
            </div>
          ))}
        </Example>
        <Example title="A run without a sign for a while">
          <JobButton job={at({ status: 'running' })} label="Write a note" stillAfterMs={1} />
        </Example>
      </AppletFrame>
      <AppletFrame host={plain.channel}>
        <Example title="On a page that draws no runs">
          <JobOutput job={at({ status: 'done', text, result: { __kind: 'letter' } })} />
        </Example>
      </AppletFrame>
    </>
  )
}
