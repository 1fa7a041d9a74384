// Asks for the words of an answer, or whether an answer is meant.
import { Button } from '@quendal/design-system/control-button'
import type { ConfirmStep } from '@quendal/design-system/deck-rules/records'
import type { DeckLabels } from '@quendal/design-system/deck-rules/texts'
import { ErrorActions } from '@quendal/design-system/errors'
import { MicGlyph } from '@quendal/icons/glyphs'
import { isImeKey } from '@quendal/kit/keys'
import { type KeyboardEvent, useId, useState } from 'react'
import { DeckBox } from './deck-box'

/**
 * Enter alone has to stay a new line in a textarea, so sending takes Meta or Control with it. A
 * held key that repeats doesn't send again, and an Enter that belongs to an input method is left
 * to it.
 */
const isSend = (event: KeyboardEvent) =>
  event.key === 'Enter' && (event.metaKey || event.ctrlKey) && !event.repeat && !isImeKey(event)

/**
 * The alert role makes screen readers read the message out when it appears. The same text goes to
 * the error actions as their message.
 */
function WordsError({ children }: { children: string }) {
  return (
    <p className="orvek-sd-words-error" role="alert">
      {children}
      <ErrorActions message={children} operation="Give an answer" origin="design-system/SwipeDeck" state="guidance" />
    </p>
  )
}

/**
 * The box holds no text of its own: `value` comes in and each edit goes out through `onChange`, so
 * the parent decides what is kept after closing or sending.
 */
interface WordsBoxProps {
  /** The answer's name. */
  label: string
  tone?: string
  value: string
  error?: string
  labels: DeckLabels
  /**
   * Turns the textarea into a password input and leaves out the dictation button, even when
   * `speak` is given.
   */
  secret?: boolean
  /**
   * While `listening` is true the button shows as pressed with the listening label, and the send
   * button is disabled.
   */
  speak?: { run(): void; readonly listening: boolean; readonly label: string }
  onChange(value: string): void
  onClose(): void
  onSend(): void
}

/**
 * The three callbacks are gathered in `does`. The two kinds of field share their props but not
 * their send key: the one-line secret input sends on plain Enter, the textarea only with Meta or
 * Control held.
 */
export function WordsBox({ label, tone, value, error, labels, secret, speak, ...does }: WordsBoxProps) {
  const field = {
    className: 'orvek-sd-words-field',
    'aria-label': `${label}: ${labels.yourWords}`,
    placeholder: labels.yourWords,
    value,
    onChange: ({ target }: { target: { value: string } }) => does.onChange(target.value),
  }
  // Preventing the default keeps the key from also acting on the field, and stopping it here keeps
  // key handlers further up the tree from taking the same Enter as theirs.
  function send(event: KeyboardEvent) {
    event.preventDefault()
    event.stopPropagation()
    does.onSend()
  }
  return (
    <DeckBox
      label={label}
      testId="swipe-deck-words"
      className="orvek-sd-words-box"
      panelClassName="orvek-sd-words-panel"
      tone={tone}
      onClose={does.onClose}
      focusFirst={(panel) => panel.querySelector<HTMLElement>('.orvek-sd-words-field')}
    >
      <p className="orvek-sd-words-title">{label}</p>
      {secret ? (
        <input
          {...field}
          type="password"
          data-secret=""
          autoComplete="new-password"
          spellCheck={false}
          onKeyDown={(event) => event.key === 'Enter' && !event.repeat && !isImeKey(event) && send(event)}
        />
      ) : (
        <textarea {...field} rows={4} onKeyDown={(event) => isSend(event) && send(event)} />
      )}
      {error && <WordsError>{error}</WordsError>}
      <div className="orvek-sd-words-actions">
        <Button touchBox aria-keyshortcuts="Escape" onClick={does.onClose}>
          {labels.close}
        </Button>
        {speak && !secret && (
          <Button
            touchBox
            data-testid="swipe-deck-words-speak"
            pressed={speak.listening}
            icon={<MicGlyph />}
            onClick={() => speak.run()}
          >
            {speak.listening ? labels.listening : speak.label}
          </Button>
        )}
        <Button
          touchBox
          variant="primary"
          aria-keyshortcuts="Meta+Enter Control+Enter"
          data-testid="swipe-deck-words-send"
          // A dictation that still runs would be cut off.
          disabled={speak?.listening}
          onClick={() => does.onSend()}
        >
          {labels.send}
        </Button>
      </div>
    </DeckBox>
  )
}

interface ConfirmBoxProps {
  step: ConfirmStep
  answerLabel: string
  labels: DeckLabels
  /**
   * Without it no field is drawn and confirming needs no words. With `required` false the field is
   * shown but may stay empty.
   */
  words?: { readonly required: boolean; readonly value: string; onChange(value: string): void }
  onCancel(): void
  onConfirm(): void
}

/**
 * Title and confirm button fall back to the answer's label when the step names none. The box
 * closes nothing itself: it calls `onCancel` or `onConfirm`, and the parent acts on it.
 */
export function ConfirmBox({ step, answerLabel, labels, words, onCancel, onConfirm }: ConfirmBoxProps) {
  // Keeps the ids that tie title and body to the dialog unique on the page.
  const id = useId()
  const [error, setError] = useState<string>()
  // A dangerous step hands the cancel button to `focusFirst` instead of the confirm button, so
  // that a hasty Enter doesn't carry it out.
  const isDanger = step.tone === 'danger'

  // Shared by the button and the send key, so both pass the same check. Required words of "  "
  // trim to nothing, which shows the error and leaves `onConfirm` uncalled. The trim serves the
  // check alone; the value itself is not changed.
  function confirm() {
    if (words?.required && !words.value.trim()) setError(labels.needsWords)
    else onConfirm()
  }

  return (
    <DeckBox
      role="alertdialog"
      labelledBy={`${id}-title`}
      describedBy={step.body ? `${id}-body` : undefined}
      testId="swipe-deck-confirm"
      className="orvek-sd-words-box orvek-sd-confirm-box"
      panelClassName="orvek-sd-words-panel"
      tone={isDanger ? 'destructive' : undefined}
      onClose={onCancel}
      focusFirst={(panel) =>
        panel.querySelector<HTMLElement>(`[data-testid="swipe-deck-confirm-${isDanger ? 'cancel' : 'ok'}"]`)
      }
    >
      <p id={`${id}-title`} className="orvek-sd-words-title">
        {step.title ?? answerLabel}
      </p>
      {step.body && (
        <p id={`${id}-body`} className="orvek-sd-confirm-body">
          {step.body}
        </p>
      )}
      {words && (
        <textarea
          className="orvek-sd-words-field"
          rows={3}
          aria-label={`${answerLabel}: ${labels.yourWords}`}
          placeholder={labels.yourWords}
          value={words.value}
          onChange={({ target }) => {
            // The message goes at the first edit, and the next try to confirm checks again.
            setError(undefined)
            words.onChange(target.value)
          }}
          onKeyDown={(event) => {
            if (!isSend(event)) return
            event.preventDefault()
            confirm()
          }}
        />
      )}
      {error && <WordsError>{error}</WordsError>}
      <div className="orvek-sd-words-actions">
        <Button touchBox aria-keyshortcuts="Escape" data-testid="swipe-deck-confirm-cancel" onClick={onCancel}>
          {labels.cancel}
        </Button>
        <Button
          touchBox
          variant={isDanger ? 'danger' : 'primary'}
          data-testid="swipe-deck-confirm-ok"
          onClick={confirm}
        >
          {step.confirmLabel ?? answerLabel}
        </Button>
      </div>
    </DeckBox>
  )
}
