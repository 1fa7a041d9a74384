/*
 * Shows a chat's two sides: the user's words as they were typed, and the agent's answer while it
 * is written. `AnswerView` subscribes to two sources of an answer, its message and its run. The
 * message supplies the thinking, the visible text and the tools; the run decides on the line about
 * progress, the retry buttons and the problem.
 */
import { Button } from '@quendal/design-system/control-button'
import { DisclosureHeader } from '@quendal/design-system/disclosure'
import { isTerminalPhase, type RunState } from '@quendal/intelligence/run'
import { type ToolCall, turnVisibleText } from '@quendal/intelligence/turn'
import { peopleErrorSentence } from '@quendal/kit/error-sentences'
import { useState } from 'react'
import { Reply } from '../../../renderer/built/content-host/reply/reply'
import type { Answer } from './chat-snapshot'
import { useAtFrame } from './use-at-frame'
import { useIsOffline } from './use-is-offline'

/** Who says what follows. On the screen its place tells it. */
export const Speaker = ({ name }: { name: 'You' | 'Agent' }) => <span className="sr-only">{name}</span>

/**
 * The text is shown as plain text, with its line breaks and spaces kept.
 */
export function Words({ text }: { text: string }) {
  return (
    <>
      <Speaker name="You" />
      <p className="wrap-anywhere max-w-[85%] self-end whitespace-pre-wrap rounded-lg bg-fill-tertiary px-3 py-2">
        {text}
      </p>
    </>
  )
}

function Thinking({ text, isActive }: { text: string; isActive: boolean }) {
  const [isOpen, setOpen] = useState(false)
  // This has to follow `useState`, since React needs the same hooks on every render, also once the
  // text is no longer blank.
  if (text.trim() === '') return null
  return (
    <div>
      <DisclosureHeader open={isOpen} title={isActive ? 'Thinking…' : 'Thinking'} onClick={() => setOpen(!isOpen)} />
      {isOpen && <p className="wrap-anywhere whitespace-pre-wrap ps-6 text-callout text-label-secondary">{text}</p>}
    </div>
  )
}

const TOOL_WORDS = { running: 'Working', done: 'Done', failed: 'Failed', delegated: 'Waits for this page' }

/**
 * Beside its name a tool shows its message and its latest step. The set drops a repetition: with
 * the message 'Reading' and the steps 'Opening' and 'Reading', the word 'Reading' appears once.
 */
function Tools({ tools }: { tools: readonly ToolCall[] }) {
  if (tools.length === 0) return null
  return (
    <ul className="flex flex-col gap-1 text-callout text-label-secondary">
      {tools.map(({ callId, name, status, message, steps }) => (
        <li key={callId} className="wrap-anywhere">
          {TOOL_WORDS[status]}: {name.replaceAll('_', ' ')}
          {[...new Set([message, ...steps.slice(-1)])].filter(Boolean).map((words) => ` · ${words}`)}
        </li>
      ))}
    </ul>
  )
}

/**
 * The phases in which the message is still on its way. Typed as plain strings, so that `includes`
 * takes any phase.
 */
const IS_LEAVING: readonly string[] = ['idle', 'starting']

/**
 * The order of the checks is the order of precedence. A missing network hides everything else
 * while the run is unfinished, and a retry's message comes before the step of a running answer.
 * Null means that no line is shown.
 */
function stepOf({ phase, step, retry }: RunState, isOffline: boolean): string | null {
  if (isOffline && !isTerminalPhase(phase)) {
    const what = IS_LEAVING.includes(phase) ? 'Your message goes out' : 'The answer goes on'
    return `There is no network. ${what} as soon as it is back.`
  }
  if (IS_LEAVING.includes(phase)) return step ?? 'Sending…'
  if (phase === 'reconnecting') return 'The connection was lost. The answer goes on as soon as it is back.'
  if (phase === 'stopping') return 'Stopping…'
  if (retry) return retry.message
  // Past this point a step counts only while the run is in progress, so a finished run doesn't
  // keep its last one on the screen.
  return phase === 'running' ? (step ?? null) : null
}

/** The answer that is being written. */
export function AnswerView({ answer }: { answer: Answer }) {
  const turn = useAtFrame(answer.message.subscribe, answer.message.getSnapshot)
  const run = useAtFrame(answer.run.subscribe, answer.run.getSnapshot)
  // `stepOf` already puts the retry's message into the line, so below `retry` only adds the
  // buttons that its actions allow.
  const { retry, problem, phase } = run
  const step = stepOf(run, useIsOffline())
  return (
    <div className="flex flex-col gap-3">
      <Speaker name="Agent" />
      <Thinking text={turn.reasoning.text} isActive={turn.reasoning.active} />
      <Reply content={turnVisibleText(turn)} isStreamActive={!isTerminalPhase(phase)} />
      <Tools tools={turn.tools} />
      {step && <p className="text-callout text-label-secondary">{step}</p>}
      {retry && (
        <div className="flex gap-2">
          {retry.actions.retryNow && <Button onClick={() => answer.retryNow()}>Retry now</Button>}
          {retry.actions.cancel && <Button onClick={() => answer.cancelRetry()}>Give up</Button>}
        </div>
      )}
      {problem && <p className="text-callout text-destructive-ink">{peopleErrorSentence(null, problem.message)}</p>}
    </div>
  )
}
