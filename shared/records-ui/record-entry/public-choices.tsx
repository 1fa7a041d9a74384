import { recordsOf } from '@quendal/data/stored-values'
import { cn } from '@quendal/design-system/cn'
import { Input } from '@quendal/design-system/control-input'
import { foldAccents } from '@quendal/kit/fold-accents'
import { isImeKey } from '@quendal/kit/keys'
import { chosenKeys } from '@quendal/records'
import { type KeyboardEvent, useState } from 'react'
import type { RelationFieldFacts, RelationFieldValue } from './relation'

interface PublicChoice {
  readonly key: string
  readonly label: string
}

export const publicChoicesOf = ({ public_choices }: Pick<RelationFieldFacts, 'public_choices'>): PublicChoice[] =>
  recordsOf(public_choices).flatMap(({ key, label }) =>
    typeof key === 'string' && typeof label === 'string' ? { key, label } : [],
  )

const MOST_WITHOUT_SEARCH = 8
const STEPS: Readonly<Record<string, 1 | -1 | undefined>> = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 }

interface PublicChoicesProps {
  label: string
  choices: readonly PublicChoice[]
  multi: boolean
  value: unknown
  onChange(value: RelationFieldValue): void
  disabled?: boolean
  className?: string
}

/** The answers that a page without an account may give. */
export function PublicChoices({ label, choices, multi, value, onChange, disabled, className }: PublicChoicesProps) {
  const [search, setSearch] = useState('')
  const isLong = choices.length > MOST_WITHOUT_SEARCH
  const sought = foldAccents(search.trim())
  const shown = isLong ? choices.filter((choice) => foldAccents(choice.label).includes(sought)) : choices
  const held = chosenKeys(value)
  const isChosen = (choice: PublicChoice) => held.includes(choice.key) || held.includes(choice.label)
  const tabStop = shown.find(isChosen) ?? shown[0]

  function press(choice: PublicChoice): void {
    const rest = multi ? held.filter((one) => one !== choice.key && one !== choice.label) : []
    const next = isChosen(choice) ? rest : [...rest, choice.key]
    onChange((multi ? next.length > 0 && next : next[0]) || null)
  }

  function moveByKeys(event: KeyboardEvent<HTMLElement>): void {
    const step = STEPS[event.key]
    if (!step || disabled || isImeKey(event) || event.metaKey || event.ctrlKey || event.altKey) return
    const answers = [...event.currentTarget.querySelectorAll<HTMLElement>('[data-records-choice-answer]')]
    const next = (answers.indexOf(event.target as HTMLElement) + step + answers.length) % answers.length
    event.preventDefault()
    answers[next]?.focus()
    if (!multi && shown[next]) onChange(shown[next].key)
  }

  return (
    <div className={cn('flex min-w-0 flex-col gap-2', className)}>
      {isLong && (
        <Input
          aria-label={`Search — ${label}`}
          placeholder="Search"
          autoComplete="off"
          disabled={disabled}
          value={search}
          onChange={({ target }) => setSearch(target.value)}
        />
      )}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: its role differs. */}
      <div
        {...{ role: multi ? 'group' : 'radiogroup', 'aria-label': label }}
        onKeyDown={moveByKeys}
        className={cn('flex min-w-0 flex-col gap-1', isLong && 'max-h-80 overflow-y-auto')}
      >
        {shown.map((choice) => (
          <button
            key={choice.key}
            type="button"
            {...{ role: multi ? 'checkbox' : 'radio', 'aria-checked': isChosen(choice) }}
            aria-label={choice.label}
            tabIndex={multi || choice === tabStop ? 0 : -1}
            disabled={disabled}
            data-records-choice-answer={choice.key}
            onClick={() => press(choice)}
            className="focus-ring flex min-h-(--orvek-tap-floor) shrink-0 items-center justify-between gap-2 rounded-lg border bg-card px-3 py-1.5 text-start text-callout enabled:hover:bg-accent aria-checked:border-primary disabled:text-disabled-foreground"
          >
            <span dir="auto" className="wrap-anywhere min-w-0">
              {choice.label}
            </span>
            {isChosen(choice) && <span aria-hidden>✓</span>}
          </button>
        ))}
        {shown.length === 0 && <p className="text-callout text-muted-foreground">No match</p>}
      </div>
    </div>
  )
}
