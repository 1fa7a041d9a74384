/*
 * Draws the box in which the words of an answer are typed below its row, and sends them by key or
 * button. It keeps no text itself: the value comes from the caller and changes go back through
 * onChange, as extra fields, errors, sending and cancelling do through their own callbacks. The
 * field is a password input for a secret, else the host's own field, else a plain text area.
 */
import { HostPart } from '@quendal/design-system/deck-card/host-part'
import type { AnswerDetail, CardChoice, Proposal } from '@quendal/design-system/deck-rules/records'
import { ErrorActions } from '@quendal/design-system/errors'
import { isImeKey } from '@quendal/kit/keys'
import type { KeyboardEvent, ReactNode } from 'react'
import type { WordsFieldRecord } from '../settings'

interface RowWordsProps {
  proposal: Proposal
  answer: CardChoice
  value: string
  error?: string
  renderWordsField?(field: WordsFieldRecord): ReactNode
  onChange(value: string): void
  onExtra(fields: AnswerDetail): void
  onError(text: string): void
  onSend(): void
  onCancel(): void
}

/** Takes the words of an answer at its row. */
export function RowWords({ proposal, answer, value, error, renderWordsField, ...does }: RowWordsProps) {
  const isSecret = answer.wordsKind === 'secret'
  function press(event: KeyboardEvent) {
    // In the one-line secret field Enter alone sends; elsewhere it needs Control or Meta, so that
    // plain Enter can start a new line. A held key and an Enter that belongs to an input method do
    // not send.
    const isSend =
      event.key === 'Enter' && (isSecret || event.ctrlKey || event.metaKey) && !event.repeat && !isImeKey(event)
    if (!isSend) return
    // Keeps the browser and the handlers further up from acting on the same Enter. Other keys,
    // Escape among them, travel on.
    event.preventDefault()
    event.stopPropagation()
    does.onSend()
  }
  const field = {
    className: 'orvek-sd-row-words-field',
    'aria-label': `${answer.label}: your words`,
    placeholder: 'Wording',
    autoFocus: true,
    value,
    onChange: ({ target }: { target: { value: string } }) => does.onChange(target.value),
  }
  // A host's field works through this record instead of the props in field: it has to call
  // setValue with the text, and required tells it that sendWords will turn down blank words.
  const record: WordsFieldRecord = {
    proposal,
    answer,
    required: answer.words === 'required',
    value,
    setValue: does.onChange,
    setExtra: does.onExtra,
    setError: does.onError,
    send: does.onSend,
    cancel: does.onCancel,
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it hears the keys of its field.
    <div className="orvek-sd-row-words" data-tone={answer.tone} onKeyDown={press}>
      {isSecret ? (
        <input {...field} type="password" data-secret="" autoComplete="new-password" spellCheck={false} />
      ) : renderWordsField ? (
        <HostPart what="words field" draw={() => renderWordsField(record)} />
      ) : (
        <textarea {...field} rows={3} />
      )}
      <div className="orvek-sd-row-words-actions">
        <button
          type="button"
          className="orvek-sd-row-words-send"
          aria-keyshortcuts="Meta+Enter Control+Enter"
          onClick={does.onSend}
        >
          {answer.label} <kbd aria-hidden>⌘↵</kbd>
        </button>
        <button type="button" className="orvek-sd-row-words-cancel" aria-keyshortcuts="Escape" onClick={does.onCancel}>
          Cancel <kbd aria-hidden>Esc</kbd>
        </button>
      </div>
      {error && (
        <p className="orvek-sd-rows-refused" role="alert">
          {error}
          <ErrorActions
            message={error}
            operation="Give an answer"
            origin="design-system/ProposalRows"
            state="guidance"
          />
        </p>
      )}
    </div>
  )
}
