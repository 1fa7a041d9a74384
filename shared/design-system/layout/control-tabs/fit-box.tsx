/*
 * Shows a row of buttons while it fits and a select when it does not. An inert twin of the row is
 * drawn in both cases, so there is a row to measure even while the select shows. A ResizeObserver
 * on the box and the twin's row compares their widths and sets fits. When that swaps the form, a
 * second layout effect passes the focus on to the new one.
 */
import { DeferredSelect } from '@quendal/design-system/control-select/deferred-select'
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { type SegmentItem, segmentText } from './segment-item'
import type { SegmentsProps } from './segments'

/**
 * Lets rounding pass: a row of 300.4 px fits a box of 300 px, one of 301 px does not.
 */
const SLACK_PX = 0.5

/** The buttons of the form that shows. */
const SHOWN = 'button:not([inert] *)'

interface FitBoxProps extends SegmentsProps {
  kind: 'segmented' | 'tabs'
  /** Draws the row; its twin is only measured. */
  drawRow(props: SegmentsProps): ReactNode
}

/**
 * The twin must not carry a button's own data attributes, or a lookup by them would find two.
 */
const withoutAttributes = (items: readonly SegmentItem[]) =>
  items.map(({ dataAttrs: _ofOneButton, ...item }): SegmentItem => item)

/** A row while it fits the width that it is given, and a select otherwise. */
export function FitBox({ kind, drawRow, className, style, overflow: _menu, ...row }: FitBoxProps) {
  const { value, onValueChange, data } = row
  const [fits, setFits] = useState(true)
  const boxRef = useRef<HTMLDivElement>(null)
  const twinRef = useRef<HTMLDivElement>(null)
  /** The form that is about to go has the keyboard, and the other one gets it. */
  const handsOver = useRef(false)

  useLayoutEffect(() => {
    const [box, twin] = [boxRef.current, twinRef.current]
    const twinRow = twin?.firstElementChild
    if (!box || !twin || !twinRow) return
    function measure(): void {
      const width = box?.getBoundingClientRect().width ?? 0
      // A box that is not displayed has no width, and the form that showed last is kept.
      if (width === 0 || !twinRow) return
      // Read before setFits, since the swap removes the focused button.
      handsOver.current = box?.contains(document.activeElement) === true
      setFits(twinRow.getBoundingClientRect().width <= width + SLACK_PX)
    }
    measure()
    const sizes = new ResizeObserver(measure)
    sizes.observe(box)
    sizes.observe(twinRow)
    return () => sizes.disconnect()
  }, [])

  // biome-ignore lint/correctness/useExhaustiveDependencies: only a change of the form moves the keyboard.
  useLayoutEffect(() => {
    const box = boxRef.current
    // Focus that is still inside the box is left where it is.
    if (!handsOver.current || !box || box.contains(document.activeElement)) return
    handsOver.current = false
    const chosen = box.querySelector<HTMLElement>(`${SHOWN}:is([aria-selected=true], [aria-pressed=true])`)
    const heir = chosen ?? box.querySelector<HTMLElement>(SHOWN)
    heir?.focus()
  }, [fits])

  // In the select for tabs, Open with a count of 3 reads Open · 3. A count of 0 is kept, as only
  // false is filtered out.
  return (
    <div
      ref={boxRef}
      {...{ [`data-orvek-${kind}-fit`]: fits ? 'row' : 'menu' }}
      className={`orvek-control-segmented-fit ${className ?? ''}`}
      style={style}
    >
      <div ref={twinRef} className="orvek-control-segmented-twin" data-orvek-segmented-twin="" aria-hidden inert>
        {drawRow({ ...row, 'aria-label': undefined, data: withoutAttributes(data) })}
      </div>
      {fits ? (
        drawRow(row)
      ) : (
        <DeferredSelect
          aria-label={row['aria-label']}
          className="max-w-full"
          value={value}
          onValueChange={onValueChange}
          options={data.map((item) => ({
            value: item.value,
            label: [segmentText(item), kind === 'tabs' && item.count != null && item.count]
              .filter((part) => part !== false)
              .join(' · '),
            hint: item.status?.label,
            disabled: item.disabled,
          }))}
        />
      )}
    </div>
  )
}
