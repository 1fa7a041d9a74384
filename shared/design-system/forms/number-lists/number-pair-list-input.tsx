/*
 * Edits a list of points, one row for each, with a field for x, a field for y and a button that
 * removes the point. The list makes both ranges usable, decides whether another point fits and
 * passes its props to the rows. A row hands the parent a new list for each edit or removal.
 * Whether x rises is kept by narrower bounds when clamping is on, and only marked when it is off;
 * y is bound by its own range alone.
 */
import { flag } from '@quendal/design-system/attributes'
import { ClampedNumberInput } from '@quendal/design-system/clamped-number-input'
import { Button } from '@quendal/design-system/control-button'
import { useNextFocus } from '@quendal/design-system/next-focus'
import { Cross2Icon15, PlusIcon15 } from '@quendal/icons/icons-15'
import { useRef } from 'react'
import { NotAboveHint } from './not-above-hint'
import {
  hasRoomAbove,
  mostRows,
  type NumberPair,
  type NumberSpan,
  nextPoint,
  numberListRound,
  spanOfX,
  usableSpan,
} from './rising'

export interface NumberPairListInputProps {
  value: readonly NumberPair[]
  onChange(value: NumberPair[]): void
  xLabel: string
  yLabel: string
  xRange: NumberSpan
  yRange: NumberSpan
  /**
   * True unless told.
   */
  decimal?: boolean
  /** 12 unless told. */
  maxItems?: number
  /** Keeps each point between its neighbours. Without it one that isn't above the one before is marked. */
  clamp?: boolean
  'aria-label': string
}

/** A short list of points whose x should rise. */
export function NumberPairListInput(given: NumberPairListInputProps) {
  // The usable ranges replace the given ones before the props are spread into the rows, so the
  // rows and the button for adding work with the same bounds.
  const props = { ...given, xRange: usableSpan(given.xRange), yRange: usableSpan(given.yRange) }
  const { value, onChange, xLabel, yLabel, xRange, yRange, decimal = true, maxItems } = props
  // Only x needs room above the last point. An empty list has no last x, and undefined is passed
  // on.
  const canAdd = value.length < mostRows(maxItems, 12) && hasRoomAbove(value.at(-1)?.[0], xRange.max, decimal)
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset brings a frame and a least width of its own.
    <div role="group" aria-label={props['aria-label']} className="grid justify-items-start gap-2">
      <div className="grid grid-cols-[minmax(0,6rem)_minmax(0,6rem)_auto] items-center gap-1 text-footnote">
        <span className="text-muted-foreground">{xLabel}</span>
        <span className="text-muted-foreground">{yLabel}</span>
        <span />
        {value.map((_, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a point is its place in the list.
          <PointRow key={place} {...props} place={place} />
        ))}
      </div>
      <Button
        variant="quiet"
        icon={<PlusIcon15 />}
        // Switched off for good, the button would drop the keyboard.
        aria-disabled={!canAdd || undefined}
        onClick={() => onChange([...value, nextPoint(value, xRange, yRange, decimal)])}
      >
        Add point
      </Button>
    </div>
  )
}

/**
 * The rows get the props as the parent gave them, without the list's default for `decimal`. It is
 * set again here and has to stay the same in both places, or adding and editing would round
 * differently.
 */
function PointRow({
  value,
  onChange,
  xLabel,
  yLabel,
  xRange,
  yRange,
  decimal = true,
  clamp = true,
  place,
}: NumberPairListInputProps & { place: number }) {
  const row = useRef<HTMLDivElement>(null)
  // Rows are keyed by place, so removing a point unmounts the last row and its focused button may
  // go with it. The focus then moves to a row that remains, found by this selector.
  useNextFocus(row, '[data-point]')
  // Rows are made by mapping `value`, so the fallback is met only by a place outside the list.
  const [x, y] = value[place] ?? [0, 0]
  const before = value[place - 1]?.[0]
  // With clamping on, the bounds of the x field do this work and no mark is shown. An x equal to
  // the one before counts as low.
  const isLow = !clamp && before !== undefined && x <= before
  const number = place + 1
  const round = (typed: number) => numberListRound(typed, decimal)

  // Rounds before comparing, so an edit without effect is not told. The other half of the pair is
  // carried over, and `with` leaves the parent's array as it was.
  function edit(axis: 0 | 1, typed: number): void {
    const rounded = round(typed)
    if (rounded === [x, y][axis]) return
    onChange(value.with(place, axis === 0 ? [rounded, y] : [x, rounded]))
  }

  // The wrapper has no box of its own, so its three children fall into the columns of the list's
  // grid. When clamping, the x field gets bounds that depend on its neighbours: with the point
  // before at 1, a typed 0 becomes 1.01.
  return (
    <div ref={row} data-point="" className="contents">
      <span data-not-rising={flag(isLow)} className="flex items-center gap-1.5">
        <ClampedNumberInput
          width="xs"
          {...(clamp ? spanOfX(value, place, xRange, decimal) : xRange)}
          {...{ decimal, clamp, round }}
          aria-label={`${xLabel} ${number}`}
          value={x}
          onChange={(typed) => edit(0, typed)}
        />
        {isLow && <NotAboveHint row={`${xLabel} ${number}`} text={`${x} is not above ${before}; kept as typed.`} />}
      </span>
      <ClampedNumberInput
        width="xs"
        {...yRange}
        {...{ decimal, clamp, round }}
        aria-label={`${yLabel} ${number}`}
        value={y}
        onChange={(typed) => edit(1, typed)}
      />
      <Button
        variant="quiet"
        icon={<Cross2Icon15 />}
        aria-label={`Remove point ${number}`}
        aria-disabled={value.length <= 1 || undefined}
        onClick={() => onChange(value.toSpliced(place, 1))}
      />
    </div>
  )
}
