import type { JobRunEvent, JobRunRef } from '@quendal/applets/contract'
import type { faceRules } from '@quendal/kit/run-button/faces'
import type { spendingRules } from '@quendal/kit/run-button/spending'
import type { HostConnection } from './connect-to-host'
import type { RunButtonState, RunResult, runModel } from './run-model'

type Fields = Readonly<Record<string, unknown>>

export interface RunButtonOptions {
  readonly job: string
  readonly label?: string
  readonly inputs?: Fields | (() => Fields)
  readonly userInput?: string | (() => string)
  /** `column` is what people call the field. */
  readonly into?: Fields & { readonly column?: string }
  /** Tells apart buttons of one job. */
  readonly key?: string
  readonly confirm?: boolean
  readonly onResult?: (result: unknown) => void
}

interface StartedRun {
  readonly ref: JobRunRef
  readonly subscriptionId: string
  readonly failed?: { readonly message: string }
}

/** Buttons that run a job, ask before it costs something, and say how it goes. */
export function runButtons(
  { call, follow }: HostConnection,
  { idle, after, endOf, isEnd }: ReturnType<typeof runModel>,
  { RUN_BUTTON_LABELS, isStructuredRunText, runButtonSays }: ReturnType<typeof faceRules>,
  { RUN_CHECK_FAILED_QUESTION, RUN_COST_NOTE, runSpendQuestion, runStepsSpend }: ReturnType<typeof spendingRules>,
) {
  /** Started in this document. Their own buttons hand on what comes of them, also once the page shows another record. */
  const ownRuns = new Set<string>()

  return function runButton(place: HTMLElement, options: RunButtonOptions): void {
    const { job, label = 'Run', into, key, confirm, onResult } = options
    const given = <Value>(value: Value | (() => Value)): Value =>
      typeof value === 'function' ? (value as () => Value)() : value
    const button = document.createElement('button')
    const says = document.createElement('span')
    const more = document.createElement('span')
    says.setAttribute('role', 'status')
    button.type = 'button'
    button.textContent = label
    place.replaceChildren(button, ' ', says, ' ', more)
    let state = idle
    let ref: JobRunRef | undefined
    let isOthers = false
    /** The run asked something, and its result was read while it waited. */
    let hasAsked = false

    function addButton(text: string, press: () => unknown): HTMLButtonElement {
      const added = document.createElement('button')
      added.type = 'button'
      added.textContent = text
      added.onclick = press
      more.append(added, ' ')
      return added
    }
    /** What there is of an answer was paid for, and goes nowhere by itself. */
    function addHalf(text: string): void {
      const half = Object.assign(document.createElement('p'), { textContent: text })
      half.style.whiteSpace = 'pre-wrap'
      more.append(half)
    }
    function show(next: RunButtonState): void {
      const isSameQuestion = next.phase === 'waiting' && next.inputs === state.inputs
      state = next
      if (isSameQuestion) return
      const face = runButtonSays({ ...state, column: into?.column ?? null })
      const isIdle = state.phase === 'idle'
      // While it is disabled, a button would lose the keyboard.
      button.setAttribute('aria-disabled', String(face.tone === 'busy' || state.phase === 'waiting'))
      says.textContent = isIdle ? '' : face.says
      more.replaceChildren()
      if (isIdle) return
      if (state.phase === 'waiting') askInputs()
      if (face.retry) addButton(RUN_BUTTON_LABELS.tryAgain, start)
      if (face.dismiss) addButton(RUN_BUTTON_LABELS.dismiss, () => show(idle))
      if (state.phase === 'failed' && state.text && !isStructuredRunText(state.text)) addHalf(state.text)
    }
    function askInputs(): void {
      const form = document.createElement('form')
      for (const { name, label: text, required, placeholder } of state.inputs) {
        const line = document.createElement('label')
        const field = Object.assign(document.createElement('input'), { name, required, placeholder: placeholder ?? '' })
        line.append(text, ' ', field)
        form.append(line, ' ')
      }
      const send = Object.assign(document.createElement('button'), { textContent: RUN_BUTTON_LABELS.confirm })
      form.append(send)
      const asked = state
      form.onsubmit = (event) => {
        event.preventDefault()
        const answers = Object.fromEntries(new FormData(form))
        show({ ...idle, phase: 'running' })
        call('jobAnswer', [ref, answers]).catch((error) => {
          show({ ...asked, error: wordsOf(error) })
          // The run still waits, and what was typed is in the form.
          more.replaceChildren(form)
          if (document.activeElement === document.body) send.focus()
        })
      }
      more.append(form)
    }
    const wordsOf = (error: unknown) => (error instanceof Error ? error.message : String(error))
    const fail = (error: unknown) => show({ ...idle, text: state.text, phase: 'failed', error: wordsOf(error) })
    async function finish(run: JobRunRef): Promise<void> {
      const result = (await call('jobResult', [run])) as RunResult
      const { phase, error } = endOf(result)
      hasAsked = phase === 'waiting'
      if (hasAsked || ref !== run) return
      show({ ...state, phase: into && phase === 'completed' ? 'saved' : phase, error })
      if (phase === 'completed' && !isOthers) onResult?.(result)
    }
    function followRun(run: StartedRun): void {
      ref = run.ref
      hasAsked = false
      follow(run.subscriptionId, (event: JobRunEvent) => {
        if (ref !== run.ref) return
        show(after(state, event))
        if (hasAsked && isEnd(event)) finish(run.ref).catch(fail)
      })
      finish(run.ref).catch(fail)
    }
    function start(): void {
      show({ ...idle, phase: 'starting' })
      const asked = { into, key, userInput: given(options.userInput) }
      call('job', [job, given(options.inputs), asked]).then((run) => {
        show({ ...idle, phase: 'running' })
        const started = run as StartedRun
        ownRuns.add(started.ref.requestId)
        isOthers = false
        followRun(started)
      }, fail)
    }
    function ask(question: string): void {
      // Whoever has waited for it may press the same key once more just then.
      pressedAt = performance.now()
      says.textContent = question
      more.replaceChildren()
      addButton(RUN_BUTTON_LABELS.confirm, start).focus()
      addButton(RUN_BUTTON_LABELS.cancel, () => {
        show(idle)
        button.focus()
      })
    }
    // Held, or pressed twice in a row, the key that pressed the button would also agree to what that costs.
    const doublePressMs = 400
    let pressedAt = Number.NEGATIVE_INFINITY
    place.addEventListener('keydown', (event) => {
      const { key, repeat, target } = event
      if (!(target instanceof HTMLButtonElement) || (key !== 'Enter' && key !== ' ')) return
      // After the computer has slept, the engine dates all keys alike.
      const madeAt = event.timeStamp || performance.now()
      if (repeat || Math.abs(madeAt - pressedAt) < doublePressMs) event.preventDefault()
      if (!repeat) pressedAt = madeAt
    })
    let isChecking = false
    button.onclick = async () => {
      if (isChecking || button.getAttribute('aria-disabled') === 'true') return
      isChecking = true
      try {
        const steps = (await call('jobCosts', [job, { confirm, into: into !== undefined }])) as string[]
        const question = runSpendQuestion(runStepsSpend(steps.map((step) => ({ do: step }))))
        if (question) ask(`${question} ${RUN_COST_NOTE}`)
        else start()
      } catch {
        ask(RUN_CHECK_FAILED_QUESTION)
      }
      isChecking = false
    }

    // The page may have been loaded anew while the job ran.
    call('jobRejoin', [job, { into, key }]).then(
      (run) => {
        const last = run as StartedRun | null
        if (!last || state.phase !== 'idle') return
        if (last.failed) show({ ...idle, phase: 'failed', error: last.failed.message, afterReload: true })
        else {
          show({ ...idle, phase: 'running' })
          isOthers = ownRuns.has(last.ref.requestId)
          followRun(last)
        }
      },
      () => {
        // A press says what is wrong.
      },
    )
  }
}
