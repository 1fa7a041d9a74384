import { Button } from '@quendal/design-system/control-button'
import type { JobRunView } from '../../contract'
import { FormWords, useFormWords } from '../writing-box/form-words'
import { WordsPlace } from '../writing-box/words'
import { JobInputsForm } from './job-inputs-form'
import { useInputValues } from './use-job-inputs'

/** What a run that waits asks for, with a way to answer it. Nothing for any other run. */
export function RunQuestion({ view }: { readonly view: Pick<JobRunView, 'ref' | 'status' | 'inputs' | 'answer'> }) {
  const { ref, status, inputs, answer } = view
  const form = useInputValues(inputs)
  const words = useFormWords()
  if (status !== 'needs_input' || !answer || inputs.length === 0) return null
  async function send(): Promise<void> {
    const result = await answer?.(form.toSend())
    if (!result?.ok) return
    // The next question may be for something of the same name.
    form.reset()
    words.forget()
  }
  return (
    <WordsPlace value={ref?.requestId ?? ''}>
      <FormWords value={words.boxes}>
        <div className="flex min-w-0 flex-col items-start gap-3 *:first:w-full">
          <JobInputsForm form={form} />
          <Button variant="primary" disabled={form.missing.length > 0} onClick={send}>
            Answer
          </Button>
        </div>
      </FormWords>
    </WordsPlace>
  )
}
