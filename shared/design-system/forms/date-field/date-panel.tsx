import { BottomSheet } from '@quendal/design-system/bottom-sheet'
import { KEEP_EVENTS_INSIDE } from '@quendal/design-system/layers/keep-events-inside'
import { useChosenAtOpening } from '@quendal/design-system/layers/use-chosen-at-opening'
import { Popover, PopoverAnchor, PopoverContent } from '@quendal/design-system/popover'
import { useIsMobile } from '@quendal/kit/media-query'
import { type RefObject, useEffect, useEffectEvent } from 'react'
import { CalendarPanel } from './calendar-panel'
import { TimeList } from './time-list'
import type { DateEntryProps, DatePart } from './use-date-entry'
import type { DateParts } from './values'

interface DatePanelProps
  extends Pick<DateEntryProps, 'mode' | 'locale' | 'hourCycle' | 'minDate' | 'minTime' | 'maxTime' | 'minuteStep'> {
  shown: DateParts
  anchor: RefObject<HTMLElement | null>
  open: boolean
  onOpenChange(open: boolean): void
  /** Closes it and brings the keyboard back to the field. */
  onClose(): void
  onPick(part: DatePart, picked: string): void
  /** A sheet holds the keyboard until it has slid out. */
  onSheetGone(): void
  /** Absent when there is nothing to clear. */
  onClear?(): void
}

/** A popover under the field, or a sheet on phones. */
export function DatePanel(props: DatePanelProps) {
  const { mode, open, onOpenChange, anchor, shown, onClose, onPick } = props
  const asSheet = useChosenAtOpening(open, useIsMobile())
  const panel =
    mode === 'time' ? (
      <TimeList {...props} time={shown.time} onPick={(time) => onPick('time', time)} onClose={onClose} />
    ) : (
      <CalendarPanel {...props} day={shown.day} onPick={(day) => onPick('day', day)} onClose={onClose} />
    )
  const title = mode === 'time' ? 'Pick a time' : 'Pick a date'
  if (asSheet) {
    return (
      <BottomSheet open={open} onOpenChange={onOpenChange} title={title} surface="solid" fit>
        <div className="orvek-date-sheet">{panel}</div>
        <LeaveMark onLeave={props.onSheetGone} />
      </BottomSheet>
    )
  }
  return (
    <Popover open={open} onOpenChange={onOpenChange}>
      <PopoverAnchor virtualRef={anchor as RefObject<HTMLElement>} />
      <PopoverContent
        aria-label={title}
        sizing="fit"
        padding="none"
        align="start"
        className="orvek-date-popover"
        {...KEEP_EVENTS_INSIDE}
        onOpenAutoFocus={(event) => event.preventDefault()}
        onInteractOutside={(event) => {
          // The field's own trigger closes the panel itself. Closed here as well, its click would open it again.
          const trigger = anchor.current?.querySelector('[data-orvek-date-trigger]')
          if (event.target instanceof Node && trigger?.contains(event.target)) event.preventDefault()
        }}
      >
        {panel}
      </PopoverContent>
    </Popover>
  )
}

function LeaveMark({ onLeave }: { onLeave(): void }) {
  const leave = useEffectEvent(onLeave)
  // Later, when the sheet has given the keyboard back to its opener.
  useEffect(() => () => void setTimeout(leave), [])
  return null
}
