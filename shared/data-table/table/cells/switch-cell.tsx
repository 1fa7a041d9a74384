/*
 * Shows a yes or no of a row as a switch, or as a marked button where the definition has a `mark`,
 * and saves a flip through `onChange`. A press goes through `change` to `flip`, which holds the
 * new side in `saving` for as long as the answer is awaited. After that the side is read from
 * `checked` again, so a failed save falls back by itself and leaves its sentence in `failure`.
 */
import type { ColumnSwitch } from '@quendal/data-table/rules/columns/column'
import { cn } from '@quendal/design-system/cn'
import { Switch } from '@quendal/design-system/control-switch'
import { ErrorBox } from '@quendal/design-system/errors'
import { stopPropagation } from '@quendal/design-system/press/stop-propagation'
import { OnOffMark } from '@quendal/design-system/settings/on-off-mark'
import { errorSentenceOf, FALLBACK_ERROR_SENTENCE } from '@quendal/kit/error-sentences'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { useState } from 'react'

/**
 * Any object with a `then` counts, not just a real Promise.
 */
const isPromise = (value: unknown): value is PromiseLike<unknown> =>
  typeof value === 'object' && value !== null && 'then' in value && typeof value.then === 'function'

/** Saves a flipped switch, and keeps the new side on show while that lasts. */
function useSwitchSave<Row>(row: Row, definition: ColumnSwitch<Row>) {
  const [saving, setSaving] = useState<boolean>()
  const [failure, setFailure] = useState<string>()
  async function flip(next: boolean) {
    setFailure(undefined)
    try {
      const answer = definition.onChange?.(row, next)
      // Without a promise there is nothing to wait for: `saving` stays unset, and `checked` alone
      // decides which side shows.
      if (!isPromise(answer)) return
      setSaving(next)
      await answer
    } catch (thrown) {
      // The call stands inside the `try` as well as the `await`, so an error thrown at once and a
      // rejected promise both end here.
      setFailure(errorSentenceOf(thrown) ?? FALLBACK_ERROR_SENTENCE)
    }
    // From here on `checked` decides again. The row should hold the new value by the time the
    // promise resolves, or the switch shows the old side until it does.
    setSaving(undefined)
  }
  return { saving, failure, flip }
}

interface SwitchCellProps<Row> {
  row: Row
  definition: ColumnSwitch<Row>
  /** The column's name. */
  name: string
}

/** A yes or no that is flipped in its cell, and saves itself. */
export function SwitchCell<Row>({ row, definition, name }: SwitchCellProps<Row>) {
  const { mark, onWords = 'On', offWords = 'Off' } = definition
  const { saving, failure, flip } = useSwitchSave(row, definition)
  // `??` and not `||`, because false is a side too: when a switch that is on is flipped off,
  // `saving` is false, and false ?? true stays false.
  const isOn = saving ?? Boolean(nullIfThrown(() => definition.checked(row)))
  const isBusy = saving !== undefined || Boolean(nullIfThrown(() => definition.loading?.(row)))
  // False, null and an empty string all become undefined, which leaves the switch usable. True
  // disables it without a reason, and a sentence disables it and becomes the tooltip.
  const refusal = nullIfThrown(() => definition.disabled?.(row)) || undefined
  const reason = typeof refusal === 'string' ? refusal : undefined
  const words = isOn ? onWords : offWords
  // Switched off altogether, it would lose the keyboard with each save.
  const control = {
    disabled: refusal !== undefined,
    'aria-disabled': isBusy || undefined,
    'aria-busy': isBusy || undefined,
  }
  // `aria-disabled` only announces the state and doesn't stop a press, so a second flip during a
  // save is held back here.
  const change = (next: boolean) => !isBusy && void flip(next)
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the presses on the switch from the row.
    // biome-ignore lint/a11y/useKeyWithClickEvents: the same.
    <span
      data-orvek-table-switch-cell=""
      data-orvek-cell-control=""
      data-state={isOn ? 'on' : 'off'}
      title={reason}
      className="inline-flex min-w-0 max-w-full flex-wrap items-center gap-1.5"
      onClick={stopPropagation}
      onDoubleClick={stopPropagation}
    >
      {mark ? (
        <button
          type="button"
          role="switch"
          aria-checked={isOn}
          aria-label={`${name}: ${words}`}
          title={reason ?? words}
          data-orvek-table-switch-mark=""
          className="focus-ring tap-floor inline-grid size-6 place-items-center rounded-md enabled:hover:bg-fill"
          onClick={() => change(!isOn)}
          {...control}
        >
          <OnOffMark aria-hidden role="presentation" on={isOn} label={name} icon={mark.icon} tone="success" title="" />
        </button>
      ) : (
        <>
          <Switch aria-label={name} checked={isOn} onCheckedChange={change} {...control} />
          <span aria-hidden className={cn('truncate', !isOn && 'text-muted-foreground')}>
            {words}
          </span>
        </>
      )}
      {failure && (
        <span data-orvek-table-switch-failed="" title={failure} className="text-destructive-ink text-footnote">
          <ErrorBox as="span" message={failure} operation={name} origin="design-system/SwitchCell">
            Not saved
          </ErrorBox>
        </span>
      )}
    </span>
  )
}
