/*
 * Draws one chat: saved messages, the answer being written, the agent's question, waiting and
 * unconfirmed messages, a notice and the field. All of it comes from the chat's snapshot, read
 * directly, and from the snapshot of the current answer's run, read through `useAtFrame`. Presses
 * and typing go back as calls on the chat, whose next snapshot redraws the panel. While an answer
 * is held, the saved list ends at the first message of its turn and `AnswerView` shows the rest,
 * so that nothing stands there twice.
 */
import { Button } from '@quendal/design-system/control-button'
import { Select } from '@quendal/design-system/control-select'
import { useFollowEnd } from '@quendal/design-system/use-follow-end'
import { ProInput, ProTextarea } from '@quendal/design-system/writing-field'
import { isTerminalPhase } from '@quendal/intelligence/run'
import { peopleErrorSentence } from '@quendal/kit/error-sentences'
import { Fragment, memo, useRef, useState, useSyncExternalStore } from 'react'
import { Reply } from '../../../renderer/built/content-host/reply/reply'
import { AnswerView, Speaker, Words } from './answer-view'
import type { Chat } from './chat'
import type { ChatSnapshot } from './chat-snapshot'
import type { Asked } from './question'
import type { BrokenOff, SavedMessage } from './saved-chat'
import { useAtFrame } from './use-at-frame'

/**
 * Takes three plain values instead of the message object, so `memo` can skip a message whose
 * values are unchanged even when a refresh brings new objects.
 */
const Saved = memo(function Saved({ id, role, text }: Pick<SavedMessage, 'id' | 'role' | 'text'>) {
  if (role === 'user') return <Words text={text} />
  return (
    <>
      <Speaker name="Agent" />
      <Reply content={text} messageId={id} />
    </>
  )
})

const BROKEN_OFF: Readonly<Record<BrokenOff, string>> = {
  failed: 'This answer broke off.',
  stopped: 'This answer was stopped.',
}

/** What is saved, without the part that is still being written and stands below. */
function settledMessages({ messages, answer }: ChatSnapshot, requestId: string | null) {
  // Looks for the first message of the answer's turn. Without an answer, or before the service
  // lists that turn, this is -1 and the whole list is kept.
  const open = answer && requestId ? messages.findIndex((message) => message.request_id === requestId) : -1
  // The turn's first message stays and all behind it goes. With turns a, a, b, b and an answer for
  // b, `open` is 2 and the slice keeps a, a, b.
  return open === -1 ? messages : messages.slice(0, open + 1)
}

/**
 * Hooks can't be called conditionally, so this stands in when there is no answer: a run that is
 * null and never changes. It lives outside the component so that its functions stay the same from
 * render to render.
 */
const NO_RUN = { subscribe: () => () => {}, getSnapshot: () => null }

const MODES = [
  { value: 'after-current', label: 'After this answer' },
  { value: 'steer', label: 'Into this answer' },
]

/** Says for screen readers, once each, that an answer has begun, what the agent asks, and that the answer has ended. */
function announcement(phase: string | undefined, asked: Asked | null): string {
  // A question goes before the phase, since the person has to act on it.
  if (asked) return asked.message || 'The agent has a question.'
  // No run has been seen since the panel was mounted, so opening a chat with old answers announces
  // nothing.
  if (phase === undefined) return ''
  if (!isTerminalPhase(phase)) return 'The agent is answering.'
  return phase === 'complete' ? 'The answer is complete.' : 'The answer has ended early.'
}

/** The agent waits until the person has answered. */
function Question({ chat, asked, onAnswer }: { chat: Chat; asked: Asked; onAnswer: () => void }) {
  // Holds only the inputs that were typed in, by name. An untouched input shows as empty and is
  // absent from what `chat.answer` gets.
  const [values, setValues] = useState<Readonly<Record<string, string>>>({})
  return (
    <form
      aria-label="The agent's question"
      className="flex flex-col items-start gap-3"
      onSubmit={(event) => {
        event.preventDefault()
        // The focus moves first, because `chat.answer` at once disables the pressed button and
        // later removes the form. A second submit does no harm: the chat ignores it while the
        // question is being sent.
        onAnswer()
        void chat.answer(values)
      }}
    >
      {asked.message && <p>{asked.message}</p>}
      {asked.inputs.map(({ name, label }) => (
        <ProInput
          key={name}
          aria-label={label}
          placeholder={label}
          value={values[name] ?? ''}
          onChange={({ currentTarget }) => setValues({ ...values, [name]: currentTarget.value })}
        />
      ))}
      <Button type="submit" disabled={asked.isSending}>
        Answer
      </Button>
    </form>
  )
}

export function ChatPanel({ chat }: { chat: Chat }) {
  // Not through `useAtFrame`: a field that gets its own text late loses letters.
  const shown = useSyncExternalStore(chat.subscribe, chat.getSnapshot)
  const { answer, waiting, notice, isRead } = shown
  // Both functions are taken off their store and called alone, so a run's store must not rely on
  // `this`.
  const { subscribe, getSnapshot } = answer?.run ?? NO_RUN
  const run = useAtFrame(subscribe, getSnapshot)
  // The choice outlives the answer it was made for, also while the select is hidden. On submit,
  // anything but `steer` counts as `after-current`.
  const [mode, setMode] = useState('after-current')
  const field = useRef<HTMLTextAreaElement>(null)
  const box = useFollowEnd()
  // Decides only which controls are shown. `chat.send` looks at the chat's own state to choose
  // between a new turn and the queue.
  const isAnswering = run !== null && !isTerminalPhase(run.phase)
  // Remembers the phase after the answer has left the snapshot, so that the status line can still
  // say how it ended. After `complete` it keeps that text; an answer that vanishes in an
  // unfinished phase becomes `stopped`, which is announced as ended early.
  const lastPhase = useRef<string>(undefined)
  if (run) lastPhase.current = run.phase
  // Stopped before its first word, an answer goes and its message comes back into the field.
  else if (lastPhase.current && !isTerminalPhase(lastPhase.current)) lastPhase.current = 'stopped'
  const messages = settledMessages(shown, run?.requestId ?? null)
  // Once the saved list has the turn's first message, the answer's own copy of the words is left
  // out below. Until then that copy is what shows the person's message.
  const isSaved = messages.some((message) => message.request_id === run?.requestId)

  return (
    <div className="flex h-[36rem] min-w-0 flex-col rounded-lg border border-separator">
      <div
        ref={box}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls, and the keyboard must reach what does.
        tabIndex={0}
        role="log"
        aria-live="off"
        aria-label="Messages"
        className="focus-ring min-h-0 grow overflow-y-auto"
      >
        <div className="relative flex flex-col gap-4 p-4">
          {messages.map(({ id, role, text, request_id: turn }, at) => {
            // The note belongs under the last message of a turn. With turns a, a, b, the first a
            // is followed by its own turn and gets none, while the second a and b are looked up.
            // The turn of the current run is left out, as its answer is drawn below.
            const brokenOff =
              turn !== messages[at + 1]?.request_id && turn !== run?.requestId && shown.brokenOff.get(turn)
            return (
              <Fragment key={id}>
                <Saved id={id} role={role} text={text} />
                {brokenOff && <p className="text-callout text-label-secondary">{BROKEN_OFF[brokenOff]}</p>}
              </Fragment>
            )
          })}
          {answer?.words && !isSaved && <Words text={answer.words} />}
          {answer && <AnswerView answer={answer} />}
          {shown.asked && <Question chat={chat} asked={shown.asked} onAnswer={() => field.current?.focus()} />}
          {isRead && messages.length === 0 && !answer && (
            <p className="text-label-secondary">Write a message, or press one of the answers beside it.</p>
          )}
        </div>
      </div>
      <p role="status" className="sr-only">
        {announcement(lastPhase.current, shown.asked)}
      </p>
      <div className="flex flex-col gap-2 border-t border-separator p-3">
        {waiting.length > 0 && (
          <ul aria-label="Waiting messages" className="flex flex-col gap-1">
            {waiting.map((line) => (
              <li key={line.id} className="flex min-w-0 items-center gap-2 text-callout">
                <span className="min-w-0 grow truncate text-label-secondary">{line.content.text}</span>
                <Button
                  size="sm"
                  aria-label={`Take back: ${line.content.text}`}
                  onClick={async () => {
                    // The button disappears with its line, and the focus would be lost with it.
                    // The field is also where the text comes back.
                    field.current?.focus()
                    await chat.takeBack([line])
                  }}
                >
                  Take back
                </Button>
              </li>
            ))}
          </ul>
        )}
        {shown.unconfirmed.map((text, at) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two messages may have the same words.
          <p key={at} className="truncate text-callout text-label-secondary">
            Not confirmed yet: {text}
          </p>
        ))}
        {notice && (
          <div className="flex items-center justify-between gap-2">
            <p role="alert" className="min-w-0 text-callout text-destructive-ink">
              {peopleErrorSentence(null, notice)}
            </p>
            {shown.canRetry && (
              <Button
                size="sm"
                onClick={async () => {
                  // `chat.send` clears the notice at once, which removes this button, so the focus
                  // has to move before the call.
                  field.current?.focus()
                  await chat.send()
                }}
              >
                Retry
              </Button>
            )}
          </div>
        )}
        {isAnswering && (
          <Select
            className="max-w-full self-start"
            aria-label="When to send"
            value={mode}
            options={MODES}
            onValueChange={setMode}
          />
        )}
        <ProTextarea
          ref={field}
          appearance="chat"
          composerOneRow
          submitText="Send"
          aria-label="Message"
          placeholder="Message"
          value={shown.draft}
          onChange={({ currentTarget }) => chat.write(currentTarget.value)}
          submitOnEnter
          maxHeight={160}
          onSubmit={() => void chat.send(mode === 'steer' ? mode : 'after-current')}
          beforeSubmit={
            isAnswering && (
              <Button
                onClick={async () => {
                  // This button goes when the answer ends, so the focus is moved to the field
                  // beforehand.
                  field.current?.focus()
                  await chat.stop()
                }}
              >
                Stop
              </Button>
            )
          }
        />
      </div>
    </div>
  )
}
