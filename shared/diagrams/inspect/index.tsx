/*
 * Shows a button that inspects one element and, once that worked, offers the outcome for copying.
 * A click resolves the target, runs the inspection and keeps its outcome in `run`; the copy button
 * appears only in the 'done' state and hands that inspection to ./payload. Whether the copying
 * worked is held apart in `copied`, as it concerns one inspection and has to start afresh with the
 * next. An inspection that fails ends as a message beside the button.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { messageOf } from '@quendal/kit/message-of'
import { type RefObject, useState } from 'react'
import { type Inspection, type InspectOptions, inspectElement, type Measure } from './inspect-element'
import { copyInspection, type InspectionSubject, inspectionPayload } from './payload'
import { listMeasuredIssues, summarizeMeasurements } from './summary'

/**
 * Each state carries just what it can show, so an inspection can't be read while a run is going or
 * after one failed.
 */
type Run =
  | { readonly state: 'idle' | 'running' }
  | { readonly state: 'done'; readonly inspection: Inspection }
  | { readonly state: 'failed'; readonly message: string }

const COPY_LABELS = { idle: 'Copy for AI', yes: 'Copied', no: 'Copy failed' } as const

export interface InspectButtonProps {
  /**
   * Resolved at the click and not at render, when a ref may still be empty.
   */
  readonly target: RefObject<HTMLElement | null> | (() => HTMLElement | null)
  readonly subject?: InspectionSubject | (() => InspectionSubject | undefined)
  readonly measure?: Measure
  readonly options?: InspectOptions
  /** Where it is inspected, in a word. */
  readonly location?: string
  readonly instructions?: string
  onResult?(inspection: Inspection): void
  onDegraded?(sentence: string): void
  readonly run?: typeof inspectElement
  readonly className?: string
}

/** Checks how something lies on the screen, and copies what was found, with a picture, for a conversation with an agent. */
export default function InspectButton(props: InspectButtonProps) {
  const { target, subject, measure, options, location, instructions, run: inspect = inspectElement } = props
  const [run, setRun] = useState<Run>({ state: 'idle' })
  const [copied, setCopied] = useState<keyof typeof COPY_LABELS>('idle')

  async function start(): Promise<void> {
    const element = typeof target === 'function' ? target() : target.current
    if (!element) return setRun({ state: 'failed', message: 'There is nothing on screen to inspect yet.' })
    setRun({ state: 'running' })
    setCopied('idle')
    try {
      // `measure` comes last, so the prop wins over one slipped into `options`, even when the prop
      // is undefined.
      const inspection = await inspect(element, { ...options, measure })
      // The caller hears of it before the state changes, and inside the `try`: if `onResult`
      // throws, the button shows a failure.
      props.onResult?.(inspection)
      setRun({ state: 'done', inspection })
    } catch (failure) {
      setRun({ state: 'failed', message: messageOf(failure) || 'The inspection failed.' })
    }
  }

  async function copy(inspection: Inspection): Promise<void> {
    // A function is asked at the moment of copying, so the subject can be newer than the
    // inspection it goes with.
    const inspected = typeof subject === 'function' ? subject() : subject
    const payload = inspectionPayload(inspection, inspected, location, instructions)
    setCopied((await copyInspection(payload, props.onDegraded)) ? 'yes' : 'no')
  }

  const isRunning = run.state === 'running'
  return (
    <span className={cn('inline-flex items-center gap-1', props.className)} data-brivel-inspect={run.state}>
      <Button variant="quiet" disabled={isRunning} onClick={start}>
        {isRunning ? 'Inspecting' : 'Inspect'}
      </Button>
      {run.state === 'done' && (
        <>
          <Findings inspection={run.inspection} />
          <Button variant="quiet" onClick={() => copy(run.inspection)}>
            {COPY_LABELS[copied]}
          </Button>
        </>
      )}
      {run.state === 'failed' && (
        <span role="alert" className="text-destructive-ink text-footnote">
          {run.message}
        </span>
      )}
    </span>
  )
}

function Findings({ inspection }: { readonly inspection: Inspection }) {
  const summary = summarizeMeasurements(inspection.measurements)
  return (
    <span
      role="status"
      className="text-footnote text-muted-foreground"
      title={listMeasuredIssues(summary) || undefined}
      data-brivel-inspect-issues={summary.total}
    >
      {summary.total} measured
    </span>
  )
}
