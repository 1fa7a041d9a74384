/*
 * Shows errors in the forms a user meets them: notices in several sizes, inline messages, a view
 * that throws while it is drawn, and a stack of notice cards. Most examples are fixed props. The
 * throwing view is the exception: its button sets a flag, the next render throws, and the boundary
 * around it catches that and clears the flag.
 */
import { Button } from '@quendal/design-system/control-button'
import { ErrorBox, ErrorNotice, ErrorNoticeBoundary, ErrorRawDetailProvider } from '@quendal/design-system/errors'
import { NoticeCards } from '@quendal/design-system/notice-cards'
import type { LiveNotice } from '@quendal/design-system/notices'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME, work } from '../../samples'

export const title = 'Errors'

const COLUMN = 'max-w-xl flex-col flex-nowrap items-stretch'
/**
 * One database error used in two ways: whole, as the `error` of a notice within
 * `ErrorRawDetailProvider`, and as bare `message` text in an `ErrorBox`.
 */
const RAW = new Error('insert crm.invoices: duplicate key value violates unique constraint "invoices_pkey"')

/**
 * Notices 2 and 3 have the same tone and title and differ only by `id`, so the stack is also seen
 * with a repeated message.
 */
const NOTICES: LiveNotice[] = [
  { id: 1, at: 0, tone: 'info', title: 'A new version is ready' },
  { id: 2, at: 0, tone: 'success', title: 'Saved' },
  { id: 3, at: 0, tone: 'success', title: 'Saved' },
  { id: 4, at: 0, tone: 'warning', title: 'The import skipped rows', line: `In ${LONG_NAME}` },
  {
    id: 5,
    at: 0,
    tone: 'danger',
    title: 'Not sent',
    line: 'mail.send: jwt expired',
    action: { label: 'Sign in', run: work },
  },
]

/**
 * The throw has to happen during render, since a React error boundary does not catch what an event
 * handler throws.
 */
function Chart({ broken }: { broken: boolean }) {
  if (broken) throw new TypeError('points is not a function')
  return <p>The chart is drawn.</p>
}

/**
 * The flag lives above the boundary, so it outlasts the chart that failed. Without the reset in
 * `onError` it would stay `true`, and any new attempt to draw the chart would throw again.
 */
function BreakableChart() {
  const [broken, setBroken] = useState(false)
  return (
    <>
      <ErrorNoticeBoundary what="chart" onError={() => setBroken(false)}>
        <Chart broken={broken} />
      </ErrorNoticeBoundary>
      <Button className="self-start" onClick={() => setBroken(true)}>
        Break it
      </Button>
    </>
  )
}

export default function Errors() {
  return (
    <>
      <Example title="Notice" className={COLUMN}>
        <ErrorNotice title="The invoices did not load" error={{ code: '57014' }} onRetry={work} />
        <ErrorNotice size="compact" error={new TypeError('Failed to fetch')} />
        <ErrorRawDetailProvider allowed>
          <ErrorNotice title="Not saved" error={RAW} />
        </ErrorRawDetailProvider>
      </Example>
      <Example title="Inline" className={COLUMN}>
        <ErrorNotice size="inline" title="Not sent" message="The address is incomplete." onRetry={work} />
        <ErrorNotice size="inline" state="guidance" message="Pick a project first." />
        <ErrorNotice size="inline" clamp message={LONG_NAME} />
        <ErrorBox className="text-destructive-ink" message={RAW.message} />
      </Example>
      <Example title="A view that throws" className={COLUMN}>
        <BreakableChart />
      </Example>
      <Example title="Notice cards" className="max-w-96 flex-col flex-nowrap items-stretch">
        <NoticeCards notices={NOTICES} />
      </Example>
    </>
  )
}
