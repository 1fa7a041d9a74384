/*
 * Lets a person type the two ends of a custom time range and hands the result on as one window
 * string. The texts of both fields are the local state; on each render they are read into either a
 * window or a refusal. That one reading decides the message, whether Apply is enabled and what a
 * submit passes on.
 */
import { textsOfWindow, windowOfTexts } from '@quendal/data-table/rules/drill/custom-window'
import { tableLookMarks, useTableDensity } from '@quendal/data-table/table/look/table-look'
import { Button } from '@quendal/design-system/control-button'
import { DateTimeField } from '@quendal/design-system/date-field'
import { ErrorBox } from '@quendal/design-system/errors'
import { PopoverContent } from '@quendal/design-system/popover'
import { useState } from 'react'

interface CustomWindowPanelProps {
  window: string | null | undefined
  onApply(window: string): void
  onCancel(): void
}

/**
 * `end` is both the key into the texts and part of the data attribute, so it has to match the
 * fields that textsOfWindow returns.
 */
const ENDS = [
  { end: 'from', label: 'From' },
  { end: 'to', label: 'To (not included)' },
] as const

export function CustomWindowPanel({ window, onApply, onCancel }: CustomWindowPanelProps) {
  // Read once, on mount. A later change of the `window` prop does not overwrite what is being
  // typed.
  const [texts, setTexts] = useState(() => textsOfWindow(window))
  const density = useTableDensity()
  const read = windowOfTexts(texts)
  const refusal = 'refusal' in read ? read.refusal : undefined
  // With both fields empty the refusal stays unsaid, though Apply is still disabled by it.
  const isBegun = texts.from !== '' || texts.to !== ''
  return (
    <PopoverContent
      {...tableLookMarks(density)}
      data-orvek-drill-window-custom=""
      aria-label="Custom range"
      align="start"
      padding="md"
      textSize="sm"
    >
      <form
        className="flex flex-col gap-3"
        onSubmit={(event) => {
          event.preventDefault()
          // Narrows the result as well as guarding the submit: a refused reading has no window to
          // apply.
          if ('window' in read) onApply(read.window)
        }}
      >
        {ENDS.map(({ end, label }) => (
          <div key={end} className="flex flex-col gap-1" {...{ [`data-orvek-drill-window-${end}`]: '' }}>
            <span aria-hidden className="text-footnote text-muted-foreground">
              {label}
            </span>
            <DateTimeField
              aria-label={label}
              width="100%"
              value={texts[end]}
              onValueChange={(text) => setTexts((now) => ({ ...now, [end]: text ?? '' }))}
            />
          </div>
        ))}
        {/* Its room is kept, so that no button moves. */}
        <div className="min-h-5 text-footnote text-destructive-ink">
          {refusal && isBegun && (
            <ErrorBox operation="Set a custom drill window" origin="design-system/DrillControls">
              {refusal}
            </ErrorBox>
          )}
        </div>
        <div className="flex justify-end gap-2">
          <Button variant="quiet" onClick={() => onCancel()}>
            Cancel
          </Button>
          <Button type="submit" variant="primary" data-orvek-drill-window-apply="" disabled={refusal !== undefined}>
            Apply
          </Button>
        </div>
      </form>
    </PopoverContent>
  )
}
