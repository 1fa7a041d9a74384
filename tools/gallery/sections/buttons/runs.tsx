/*
 * Shows the feedback around a button that starts costly work, first live and then in fixed states.
 * In the live one a press only opens a question. Confirming closes the question, shows a busy
 * line, waits for the work under the run lock and then replaces the line with the outcome. Retry
 * goes through the same function without asking again.
 */
import { Button } from '@quendal/design-system/control-button'
import { RunButtonFeedback, type RunOutcomeWords, useCostDoor, useRunLock } from '@quendal/design-system/run-button'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME, work } from '../../samples'

export const title = 'Runs'

function Run({ fails }: { fails?: boolean }) {
  // `busy` switches off the button that opens the question, while confirm and retry both go
  // through `run`.
  const { busy, run } = useRunLock()
  const cost = useCostDoor(async () => {
    await work()
    return 'About 3 cents'
  }, 'The cost is not known')
  // Kept after a cancel and after a run, so the next question opens with the last reader filled
  // in.
  const [reader, setReader] = useState('')
  const [isAsking, setIsAsking] = useState(false)
  const [said, setSaid] = useState<RunOutcomeWords | null>(null)

  async function start(): Promise<void> {
    setIsAsking(false)
    setSaid({ tone: 'busy', says: 'Writing the report…' })
    await run(work)
    // The `fails` prop decides the outcome, not `work`, which is the same for both; a retry of the
    // failing report therefore fails again.
    setSaid(
      fails
        ? { tone: 'danger', says: 'The report could not be written.', retry: true, dismiss: true }
        : { tone: 'plain', says: `The report for ${reader} is ready.`, dismiss: true },
    )
  }
  return (
    <div className="flex flex-col items-start gap-2">
      <Button variant="outline" disabled={busy} onClick={() => setIsAsking(true)}>
        {fails ? 'Write a report that fails' : 'Write a report'}
      </Button>
      <RunButtonFeedback
        label="Write"
        question={isAsking && 'Who will read it?'}
        ask={{ value: reader, onChange: setReader }}
        said={said}
        onConfirm={start}
        onCancel={() => setIsAsking(false)}
        onRetry={start}
        onDismiss={() => setSaid(null)}
        adminDetail="HTTP 500 from the report service"
        {...cost}
      />
    </div>
  )
}

export default function Runs() {
  // The fixed states have no state behind them, so what they say stays in place after a press.
  return (
    <>
      <Example title="Ask, run, say" note="A second press while it runs starts nothing.">
        <Run />
        <Run fails />
      </Example>
      <Example title="Each state" className="flex-col items-start">
        <RunButtonFeedback label="Import" question={`Import ${LONG_NAME}?`} costNote="About 3 cents" />
        {['plain', 'busy', 'danger'].map((tone) => (
          <RunButtonFeedback
            key={tone}
            said={{ tone, says: 'The import of 40 orders.', retry: true, checkAgain: true, dismiss: true }}
            onRetry={work}
            onCheckAgain={work}
            onDismiss={work}
          />
        ))}
      </Example>
    </>
  )
}
