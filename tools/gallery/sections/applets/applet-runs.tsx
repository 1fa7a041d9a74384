import type { JobRunView } from '@quendal/applets/contract'
import { AppletFrame } from '@quendal/applets/kit/frame/applet-frame'
import { pretendHost } from '@quendal/applets/kit/testing/pretend-host'
import { useState } from 'react'
import { FRAME_OPTIONS } from '../../../../renderer/built/applet-view/frame-options'
import { Example } from '../../example'
import { LONG_NAME, work } from '../../samples'

export const title = 'Runs in applets'

const REST: JobRunView = { ref: null, status: 'idle', text: '', result: null, error: null, inputs: [] }
const TEXT = 'Your order is **on its way**:\n\n- tea\n- rye\n\nIt is with you on Wednesday.'
const answered = async () => ({ ok: true, data: null }) as const

const RUNS: Readonly<Record<string, Partial<JobRunView>>> = {
  'Not started': {},
  Starting: { status: 'resolving' },
  Queued: { status: 'queued' },
  Running: { status: 'running', text: TEXT.slice(0, 40) },
  'Asking something': {
    status: 'needs_input',
    text: 'Before I begin, I need to know something.',
    inputs: [{ name: 'city', label: 'Which city?', kind: 'text', required: true }],
    answer: answered,
  },
  Done: { status: 'done', text: TEXT },
  Stopped: {
    status: 'error',
    text: TEXT.slice(0, 30),
    error: { code: 'busy', message: 'The agent is busy.', retryable: true },
    retry: work,
  },
  'A long word': { status: 'done', text: LONG_NAME },
}

export default function AppletRuns() {
  const [host] = useState(pretendHost)
  return (
    <AppletFrame host={host.channel}>
      {Object.entries(RUNS).map(([name, run]) => (
        <Example key={name} title={name}>
          <div className="w-full min-w-0 max-w-prose">{FRAME_OPTIONS.renderRun({ ...REST, ...run })}</div>
        </Example>
      ))}
    </AppletFrame>
  )
}
