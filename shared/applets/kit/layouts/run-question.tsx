import { focusedElement } from '@quendal/design-system/focus/focus-moves'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import type { JobRunView } from '../../contract'
import { ArrivingButton } from '../arriving-button'
import { focusOnceThere } from '../arriving-focus'
import { FormWords, useFormWords } from '../writing-box/form-words'
import { WordsPlace } from '../writing-box/words'
import { JobForm, JobInputsForm } from './job-inputs-form'
import { useInputValues } from './use-job-inputs'

/** What a run that waits asks for, with a way to answer it. Nothing for any other run. */
export function RunQuestion({ view }: { readonly view: Pick<JobRunView, 'ref' | 'status' | 'inputs' | 'answer'> }) {
  const { ref, status, inputs, answer } = view
  // A run may ask two things under one name.
  const question = JSON.stringify(inputs)
  const form = useInputValues(inputs, question)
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
        <Asked key={question} question={inputs.map(({ label }) => label).join(', ')}>
          <JobInputsForm form={form} />
          <ArrivingButton type="submit" variant="primary" disabled={form.missing.length > 0} onClick={send}>
            Answer
          </ArrivingButton>
        </Asked>
      </FormWords>
    </WordsPlace>
  )
}

const FIELD = '[data-applet-input] :is(input, textarea, button):enabled'

/** Whether the person is still where the run was started, and writes nothing there. */
function isWaitingFor(question: Element, focused: HTMLElement | undefined): boolean {
  if (!focused) return true
  if (focused instanceof HTMLTextAreaElement || focused instanceof HTMLInputElement) {
    if (focused.value !== '') return false
  }
  // A run's button stands apart from what comes of it.
  const place = focused.closest('[data-job-button], [data-applet-layout]')
  return place !== null && (place.matches('[data-job-button]') || place.contains(question))
}

interface AskedProps {
  readonly question: string
  readonly children: ReactNode
}

/**
 * The first field gets the keyboard, which also has screen readers say what is asked. Whoever is busy elsewhere only
 * hears the question. Once it is answered, the keyboard goes back.
 */
function Asked({ question, children }: AskedProps) {
  const root = useRef<HTMLFormElement>(null)
  const [isSaid, setIsSaid] = useState(false)
  useEffect(() => {
    const question = root.current
    const before = focusedElement()
    if (!question || !isWaitingFor(question, before)) return setIsSaid(true)
    const leave = focusOnceThere(question, FIELD, () => isWaitingFor(question, focusedElement()))
    return () => {
      leave()
      if (!focusedElement()) before?.focus()
    }
  }, [])
  return (
    <JobForm ref={root} className="flex min-w-0 flex-col items-start gap-3 *:first:w-full">
      {children}
      {isSaid && (
        <p role="status" className="sr-only">
          {question}
        </p>
      )}
    </JobForm>
  )
}
