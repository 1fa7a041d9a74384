import { Button } from '@quendal/design-system/control-button'
import type { JobRunView } from '../../contract'
import { WordsPlace } from '../writing-box/words'
import { JobInputsForm } from './job-inputs-form'
import { useInputValues } from './use-job-inputs'

/** What a run that waits asks for, with a way to answer it. Nothing for any other run. */
export function RunQuestion({ view }: { readonly view: Pick<JobRunView, 'ref' | 'status' | 'inputs' | 'answer'> }) {
  const { ref, status, inputs, answer } = view
  const form = useInputValues(inputs)
  if (status !== 'needs_input' || !answer || inputs.length === 0) return null
  const send = () => answer(form.toSend())
  return (
    // The next run may ask for something of the same name.
    <WordsPlace value={ref?.requestId ?? ''}>
      <div className="flex min-w-0 flex-col items-start gap-3 *:first:w-full">
        <JobInputsForm form={form} />
        <Button variant="primary" disabled={form.missing.length > 0} onClick={send}>
          Answer
        </Button>
      </div>
    </WordsPlace>
  )
}
