/*
 * Draws the strip below a run button, which is either a question with its answers or the words
 * about a run. It starts nothing itself: answers, question and outcome come in as props, and
 * presses go out through the callbacks. The only state kept here is whether the cost and the admin
 * detail are open. One ref to the outcome element runs through all parts, so that focus has
 * somewhere to go when a focused button disappears.
 */
import { Button, type ButtonProps } from '@quendal/design-system/button'
import { cn } from '@quendal/design-system/cn'
import { Button as ControlButton } from '@quendal/design-system/control-button'
import { Input } from '@quendal/design-system/control-input'
import { ErrorBox } from '@quendal/design-system/errors'
import { ShimmerText } from '@quendal/design-system/loaders'
import { useNextFocus } from '@quendal/design-system/next-focus'
import { prefersReducedMotion } from '@quendal/design-system/reduced-motion'
import { isImeKey } from '@quendal/kit/keys'
import { RUN_BUTTON_LABELS } from '@quendal/kit/run-button'
import { type KeyboardEvent, type ReactNode, type RefObject, useEffect, useId, useRef, useState } from 'react'

/**
 * Adds the two words that only a question with answers needs. The keys of this object are also the
 * labels a caller may replace.
 */
const LABELS = { ...RUN_BUTTON_LABELS, send: 'Send', askPlaceholder: 'Type your answer here' }

export type RunFeedbackLabels = { readonly [Label in keyof typeof LABELS]?: string }

/**
 * The caller owns the text: an input shows value and reports typing through onChange, so without
 * an update from the caller nothing typed appears.
 */
interface Answer {
  readonly value: string
  readonly placeholder?: string
  onChange(text: string): void
}

export interface RunAskField extends Answer {
  readonly name: string
  readonly label: string
  /** True unless it says otherwise. */
  readonly required?: boolean
}

/**
 * One bare answer or a list of named fields. The code tells them apart by the presence of
 * "fields", so a bare answer must not carry that key.
 */
export type RunAsk = Answer | { readonly fields: readonly RunAskField[] }

/**
 * Two tones are treated specially: "danger" draws an error box and allows the admin detail, "busy"
 * shimmers. Others give quiet text. Each flag shows its button only if the matching callback is
 * given too.
 */
export interface RunOutcomeWords {
  readonly tone: string
  readonly says: string
  readonly retry?: boolean
  readonly checkAgain?: boolean
  readonly dismiss?: boolean
}

export interface RunButtonFeedbackProps {
  /** The run's name. */
  label?: string
  question?: ReactNode
  ask?: RunAsk
  said?: RunOutcomeWords | null
  onConfirm?: () => unknown
  onCancel?: () => unknown
  onRetry?: () => unknown
  onCheckAgain?: () => unknown
  onDismiss?: () => unknown
  size?: ButtonProps['size']
  confirmVariant?: ButtonProps['variant']
  origin?: string
  labels?: RunFeedbackLabels
  adminDetail?: string
  costNote?: string
  /**
   * Called at the first opening of the cost only, which makes it the place to start reading the
   * price.
   */
  onCostOpen?: () => unknown
  className?: string
}

/** The strip under a run button: it may ask first, and then says how the run went. */
export function RunButtonFeedback(props: RunButtonFeedbackProps) {
  // It takes the keyboard from what leaves the strip, since the run button is off while the run goes on.
  const outcome = useRef<HTMLSpanElement>(null)
  // A question wins over an outcome, so words from an earlier run vanish while the next one is
  // being asked about. Question gets the ref although it doesn't draw the outcome: the element
  // appears once the question has gone.
  if (props.question) return <Question {...props} outcome={outcome} />
  return props.said ? <Outcome {...props} said={props.said} outcome={outcome} /> : null
}

interface StripProps extends RunButtonFeedbackProps {
  outcome: RefObject<HTMLSpanElement | null>
}

/**
 * Blanks alone are no answer: " " counts as empty.
 */
const isFilled = ({ value }: Answer) => value.trim() !== ''

/**
 * Holds when nothing is asked. In a list only an explicit required: false excuses a field, so one
 * that leaves it undefined must be filled.
 */
const isComplete = (ask: RunAsk | undefined): boolean =>
  !ask || ('fields' in ask ? ask.fields.every((field) => field.required === false || isFilled(field)) : isFilled(ask))

function Question(props: StripProps) {
  const { question, ask, onConfirm, onCancel, size = 'sm', confirmVariant = 'default', costNote, onCostOpen } = props
  const labels = { ...LABELS, ...props.labels }
  // A label of blanks trims to the empty string, which ?? would keep; || moves on to the default
  // word.
  const name = props.label?.trim() || labels.confirm
  const strip = useRef<HTMLSpanElement>(null)
  const questionId = useId()
  useNextFocus(strip, '[data-run-confirm]', props.outcome)
  // Runs once, when the question appears, so later typing never moves the page or the focus. The
  // first input is focused with preventScroll, because the browser's own jump would cut the smooth
  // scroll short. Without an input this step leaves the focus alone.
  useEffect(() => {
    strip.current?.scrollIntoView({ block: 'nearest', behavior: prefersReducedMotion() ? 'auto' : 'smooth' })
    strip.current?.querySelector('input')?.focus({ preventScroll: true })
  }, [])

  function onKeyDown(event: KeyboardEvent<HTMLInputElement>): void {
    // The Enter that chose a word, or that is still held from the run button, starts nothing.
    if (isImeKey(event) || (event.key !== 'Enter' && event.key !== 'Escape')) return
    // Stops the browser's own answer to the key, such as Enter submitting a form around the strip.
    // This also holds when the answers are incomplete and nothing starts.
    event.preventDefault()
    // Enter has to check completeness itself, because the disabled button only stops clicks.
    // Escape needs no such check and cancels with any answers.
    if (event.key === 'Escape') onCancel?.()
    else if (!event.repeat && isComplete(ask)) onConfirm?.()
  }

  // Draws the input for both kinds of ask, so the keys work alike in each. A bare answer has no
  // label of its own and is named by the question, but only if that is a string, as aria-label
  // can't hold drawn content.
  const input = (answer: Answer, label: string | undefined, field: string) => (
    <Input
      fieldWidth="10xl"
      data-run-ask={field}
      aria-label={label}
      value={answer.value}
      placeholder={answer.placeholder ?? labels.askPlaceholder}
      onChange={(event) => answer.onChange(event.target.value)}
      onKeyDown={onKeyDown}
    />
  )

  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring its own frame and layout.
    <span
      ref={strip}
      role="group"
      aria-label={name}
      data-run-confirm=""
      className={cn('wrap-anywhere flex flex-wrap items-center gap-2 text-sm', props.className)}
    >
      <span id={questionId}>{question}</span>
      {ask && 'fields' in ask && (
        <span data-run-ask-fields="" className="flex w-full flex-col gap-2">
          {ask.fields.map((field) => (
            // biome-ignore lint/a11y/noLabelWithoutControl: the field stands inside.
            <label key={field.name} className="flex flex-col gap-1">
              {field.label}
              {input(field, field.label, field.name)}
            </label>
          ))}
        </span>
      )}
      {ask && !('fields' in ask) && input(ask, typeof question === 'string' ? question : undefined, '')}
      <Button
        type="button"
        data-run-confirm-run=""
        // Whoever arrives here by keyboard hears what a press agrees to.
        aria-describedby={questionId}
        size={size}
        variant={confirmVariant}
        disabled={!isComplete(ask)}
        onClick={() => onConfirm?.()}
      >
        {ask ? labels.send : name}
      </Button>
      <Button type="button" data-run-cancel="" size={size} variant="ghost" onClick={() => onCancel?.()}>
        {labels.cancel}
      </Button>
      {(costNote || onCostOpen) && <Cost note={costNote} size={size} onOpen={onCostOpen} />}
    </span>
  )
}

/**
 * Opening and closing only changes what is shown. Until a note arrives, the open panel says that
 * the cost is being checked, and the new note replaces this without another press.
 */
function Cost({ note, size, onOpen }: { note?: string; size: ButtonProps['size']; onOpen?: () => unknown }) {
  const [isOpen, setIsOpen] = useState(false)
  // A ref and not state, since nothing drawn depends on it.
  const hasOpened = useRef(false)
  function toggle(): void {
    setIsOpen(!isOpen)
    // The first press is always an opening, because the panel starts closed. Open, close, open
    // therefore calls onOpen once.
    if (!hasOpened.current) void onOpen?.()
    hasOpened.current = true
  }
  return (
    <>
      <Button type="button" data-run-cost-door="" size={size} variant="ghost" aria-expanded={isOpen} onClick={toggle}>
        {isOpen ? 'Hide cost' : 'See cost'}
      </Button>
      {isOpen && (
        <span role="status" data-run-cost="" className="w-full text-muted-foreground">
          {note ?? 'Checking cost…'}
        </span>
      )}
    </>
  )
}

interface ActionProps extends Pick<ButtonProps, 'size' | 'variant'> {
  mark: string
  label: string | undefined
  run: () => unknown
  outcome: StripProps['outcome']
}

/**
 * A press often removes the very button that was pressed, for example when a retry changes the
 * outcome. The outcome element is passed along as the place for focus to go.
 */
function Action({ mark, label, run, outcome, size, variant = 'outline' }: ActionProps) {
  const button = useRef<HTMLButtonElement>(null)
  useNextFocus(button, 'button', outcome)
  return (
    <Button
      ref={button}
      type="button"
      size={size}
      variant={variant}
      {...{ [`data-run-${mark}`]: '' }}
      onClick={() => run()}
    >
      {label}
    </Button>
  )
}

/**
 * Takes said out of the props as a value that can't be null, which the caller has checked. Empty
 * words draw no text, yet the buttons still appear, so a failure without a message can be retried
 * or dismissed.
 */
function Outcome({ said, outcome, ...props }: StripProps & { said: RunOutcomeWords }) {
  const { size = 'sm', origin = 'design-system/run-button', adminDetail } = props
  const labels = { ...LABELS, ...props.labels }
  const isFailure = said.tone === 'danger'
  const common = { size, outcome }
  // The outcome element has tabIndex -1 so that it can take focus from code without becoming a
  // stop for the Tab key.
  useNextFocus(outcome, '[data-run-said]')
  return (
    <span
      ref={outcome}
      tabIndex={-1}
      data-run-said={said.tone}
      className={cn('wrap-anywhere flex flex-col items-start gap-2 text-sm outline-none', props.className)}
    >
      {said.says !== '' &&
        (isFailure ? (
          <ErrorBox message={said.says} origin={origin} className="text-destructive-ink" />
        ) : (
          <p
            role="status"
            aria-live="polite"
            className={said.tone === 'busy' ? 'text-foreground' : 'text-muted-foreground'}
          >
            {said.tone === 'busy' ? <ShimmerText text={said.says} /> : said.says}
          </p>
        ))}
      {said.retry && props.onRetry && <Action {...common} mark="retry" label={labels.tryAgain} run={props.onRetry} />}
      {said.checkAgain && props.onCheckAgain && (
        <Action {...common} mark="check-again" label={labels.checkAgain} run={props.onCheckAgain} />
      )}
      {isFailure && adminDetail && <AdminDetail text={adminDetail} />}
      {said.dismiss && props.onDismiss && (
        <Action {...common} mark="dismiss" label={labels.dismiss} run={props.onDismiss} variant="ghost" />
      )}
    </span>
  )
}

/**
 * Closed at first, and the text enters the page only when opened.
 */
function AdminDetail({ text }: { text: string }) {
  const [isOpen, setIsOpen] = useState(false)
  return (
    <>
      <ControlButton
        variant="outline"
        adminDoor
        data-run-admin-detail=""
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      >
        {isOpen ? 'Admin only: hide detail' : 'Admin only: detail'}
      </ControlButton>
      {isOpen && (
        <pre
          // biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be reached by the keyboard.
          tabIndex={0}
          data-run-admin-detail-text=""
          className="max-h-48 max-w-full overflow-auto whitespace-pre-wrap rounded-md bg-muted p-2 text-xs"
        >
          {text}
        </pre>
      )}
    </>
  )
}
