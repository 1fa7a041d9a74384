/*
 * Shows a list of numbers as rows of fields, with one button that adds a row at the end and one
 * that takes the last away. The parent holds the list: each change hands it a new array, and no
 * state is kept here. A rising list is not forced to rise when a row is edited; a row that does
 * not is marked and gets a hint. Rising does matter for adding, which needs room above the last
 * number.
 */
import { flag } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { ClampedNumberInput } from '@quendal/design-system/clamped-number-input'
import { Button } from '@quendal/design-system/control-button'
import { MinusIcon15, PlusIcon15 } from '@quendal/icons/icons-15'
import { Fragment, type ReactNode } from 'react'
import { NotAboveHint } from './not-above-hint'
import { hasRoomAbove, mostRows, nextNumber, numberListRound, usableSpan } from './rising'

export interface NumberListInputProps {
  /**
   * Not changed in place; edits, additions and removals work on copies.
   */
  value: readonly number[]
  onChange(value: number[]): void
  min: number
  max: number
  /**
   * Decides how numbers are rounded, and is handed on to the fields and to the choice of the next
   * number.
   */
  decimal?: boolean
  /** Each row should be higher than the one before. One that isn't is marked, and stays. */
  rising?: boolean
  /**
   * Gets the place counted from 0; without it the rows are numbered from 1.
   */
  itemLabel?(index: number): ReactNode
  /**
   * One for the labels and one for the fields, as the grid has two columns.
   */
  headers?: readonly [ReactNode, ReactNode]
  /** 20 unless told. */
  maxItems?: number
  footer?: ReactNode
  clamp?: boolean
  'aria-label': string
}

/** A short list of numbers, such as thresholds. */
export function NumberListInput({
  value,
  onChange,
  min: least,
  max: most,
  decimal = false,
  rising = false,
  itemLabel = (index) => index + 1,
  headers,
  maxItems,
  footer,
  clamp = true,
  'aria-label': name,
}: NumberListInputProps) {
  // Done once here, so that the fields, the check for room and the next number share the same
  // bounds.
  const { min, max } = usableSpan({ min: least, max: most })
  // Only a rising list needs room above its last number: with 30 as the most, 10, 20, 30 cannot be
  // extended. In an empty list `at(-1)` gives undefined, which `hasRoomAbove` gets as it is.
  const canAdd = value.length < mostRows(maxItems, 20) && (!rising || hasRoomAbove(value.at(-1), max, decimal))
  // One row remains at the least. The click handlers below do not check this or `canAdd`
  // themselves, but count on the button to ignore clicks while it is `aria-disabled`.
  const canRemove = value.length > 1

  // Compared after rounding, so a typed number that rounds to the one already there tells the
  // parent nothing.
  function edit(place: number, typed: number): void {
    const number = numberListRound(typed, decimal)
    if (number !== value[place]) onChange(value.with(place, number))
  }

  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset brings a frame and a least width of its own.
    <div role="group" aria-label={name} className="grid justify-items-start gap-2">
      <div className="grid grid-cols-[auto_auto] items-center gap-x-2 gap-y-1 text-footnote">
        {headers?.map((header, column) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: there are always the same two.
          <span key={column} className="text-muted-foreground">
            {header}
          </span>
        ))}
        {value.map((number, place) => {
          // Undefined for the first row, which is therefore never marked.
          const before = value[place - 1]
          // An equal number counts as low too: in 10, 20, 20 the third row is marked.
          const isLow = rising && before !== undefined && number <= before
          // Names the field and its hint alike, such as "Levels 3", so that both can be told from
          // those of other rows.
          const row = `${name} ${place + 1}`
          return (
            // biome-ignore lint/suspicious/noArrayIndexKey: a row is its place in the list.
            <Fragment key={place}>
              <span className="text-muted-foreground tabular-nums">{itemLabel(place)}</span>
              <span data-not-rising={flag(isLow)} className="flex items-center gap-1.5">
                <ClampedNumberInput
                  width="xs"
                  {...{ min, max, decimal, clamp }}
                  aria-label={row}
                  round={(typed) => numberListRound(typed, decimal)}
                  value={number}
                  onChange={(typed) => edit(place, typed)}
                />
                {isLow && (
                  <NotAboveHint row={row} text={`${number} is not above ${before}; the list is used as typed.`} />
                )}
              </span>
            </Fragment>
          )
        })}
      </div>
      {isGiven(footer) && <div className="text-footnote text-muted-foreground tabular-nums">{footer}</div>}
      {/* Switched off for good, a button would drop the keyboard. */}
      <div className="flex gap-1">
        <Button
          variant="quiet"
          icon={<PlusIcon15 />}
          aria-label={`Add to ${name}`}
          title="Add row"
          aria-disabled={!canAdd || undefined}
          onClick={() => onChange([...value, nextNumber(value, { min, max, decimal, rising })])}
        />
        <Button
          variant="quiet"
          icon={<MinusIcon15 />}
          aria-label={`Remove the last of ${name}`}
          title="Remove last row"
          aria-disabled={!canRemove || undefined}
          onClick={() => onChange(value.slice(0, -1))}
        />
      </div>
    </div>
  )
}
