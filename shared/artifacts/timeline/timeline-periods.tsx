/*
 * Draws a timeline's periods as foldable sections, each with a list of events that can be ticked.
 * It keeps no state of its own: what is open and what is done are asked of the caller through
 * callbacks. A press goes from an event's checkbox up to the caller, and the new look comes back
 * with the next props. Periods and the events in each are cut to the same limit, with a note where
 * some were left out.
 */
import { cn } from '@quendal/design-system/cn'
import { DisclosureHeader } from '@quendal/design-system/disclosure'
import {
  CalendarGlyph,
  ChevronRightGlyph,
  CircleCheckGlyph,
  CircleDotGlyph,
  CircleGlyph,
  ClockGlyph,
  PlayGlyph,
} from '@quendal/icons/glyphs'
import { leftOutNote } from '@quendal/kit/format'
import { textDirection } from '@quendal/rich-content/prose-normaliser/text-direction'
import { RichContentInline } from '@quendal/rich-content/rich-content/rich-content-inline'
import { type Ref, useId, useMemo } from 'react'
import type { TimelineEvent, TimelinePeriod } from './timeline-data'

/** Of periods, and of events in each. Thousands would hold up the page. */
const MOST_DRAWN = 200

/**
 * With 250 events the note is asked for with 200 out of 250, with 12 events it is asked for with
 * 12 out of 12. An empty note draws no paragraph.
 */
const LeftOut = ({ all, noun }: { all: number; noun: string }) => {
  const note = leftOutNote(Math.min(all, MOST_DRAWN), all, noun)
  return note && <p className="py-1 text-footnote text-label-secondary">{note}</p>
}

interface TimelinePeriodsProps {
  ref?: Ref<HTMLDivElement>
  axis: 'horizontal' | 'vertical'
  periods: readonly TimelinePeriod[]
  /**
   * Asked by name, not by position, so two periods of the same name open and fold together.
   */
  isOpen(period: string): boolean
  onToggle(period: string): void
  /**
   * This alone decides whether an event is ticked. A completed status that the caller overrules
   * shows as not done.
   */
  isDone(event: TimelineEvent): boolean
  onPress(event: TimelineEvent): void
  /** The period in which the answer broke off. Events may be missing there, so it never counts as complete. */
  cutOffPeriod: string | undefined
}

/** The periods with their events, below each other or side by side. */
export function TimelinePeriods(props: TimelinePeriodsProps) {
  const { ref, axis, periods, isOpen, onToggle, isDone, onPress, cutOffPeriod } = props
  const isAcross = axis === 'horizontal'
  // One direction serves the whole timeline, taken from all period names and event titles
  // together, so that a single title in another script doesn't turn its own section around.
  // Descriptions play no part. The text is joined again only when the periods array is a new one,
  // not at each fold or tick.
  const direction = useMemo(
    () =>
      textDirection(periods.flatMap(({ period, events }) => [period, ...events.map(({ title }) => title)]).join(' ')),
    [periods],
  )
  return (
    <div
      ref={ref}
      dir={direction}
      data-timeline-axis={axis}
      className={isAcross ? 'flex items-start gap-4 overflow-x-auto pb-2' : 'flex flex-col gap-2'}
    >
      {periods.slice(0, MOST_DRAWN).map(({ period, description, events }, index) => {
        // Counts all events of the period, also those past the drawing limit: with 250 events of
        // which the first 200 are done, it isn't complete. The cut-off period is matched by name,
        // so another period of that name is held back too. An empty list would pass as complete,
        // but normalizeTimeline drops periods without events.
        const isComplete = period !== cutOffPeriod && events.every(isDone)
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: two periods may have one name, and none keeps a state.
          <section key={index} className={cn('min-w-0', isAcross && 'w-72 shrink-0')}>
            <DisclosureHeader
              chevron="end"
              open={isOpen(period)}
              onClick={() => onToggle(period)}
              icon={
                isComplete ? (
                  <CircleCheckGlyph className="orvek-line-icon text-success-ink" />
                ) : (
                  <CalendarGlyph className="orvek-line-icon text-primary-ink" />
                )
              }
              title={period}
              meta={isComplete ? 'Complete' : events.length}
            />
            {isOpen(period) && description && (
              <p className="wrap-anywhere px-2 pt-1 text-callout text-label-secondary">
                <RichContentInline source={description} />
              </p>
            )}
            {isOpen(period) && (
              <ol className="flex flex-col py-1 ps-2">
                {events.slice(0, MOST_DRAWN).map((event) => (
                  <EventItem key={event.id} event={event} done={isDone(event)} onPress={() => onPress(event)} />
                ))}
              </ol>
            )}
            {isOpen(period) && <LeftOut all={events.length} noun="event" />}
          </section>
        )
      })}
      <LeftOut all={periods.length} noun="period" />
    </div>
  )
}

/**
 * The keys in-progress and pending match the statuses of an event, since lookOf uses the status as
 * the key. The other two are chosen by hand.
 */
const LOOKS = {
  done: { Glyph: CircleCheckGlyph, ink: 'text-success-ink', card: 'border-success/30 bg-success/8' },
  'in-progress': { Glyph: PlayGlyph, ink: 'text-info-ink', card: 'border-info/30 bg-info/8' },
  pending: { Glyph: ClockGlyph, ink: 'text-label-secondary', card: 'border-border bg-fill-secondary' },
  open: { Glyph: CircleGlyph, ink: 'text-label-secondary', card: 'border-border bg-card' },
}

/**
 * Being done goes before the status, so a pending event that was ticked looks done. One with the
 * status completed that was unticked falls through to the open look, as does one without a status.
 */
function lookOf({ status }: TimelineEvent, done: boolean) {
  if (done) return LOOKS.done
  return status === 'in-progress' || status === 'pending' ? LOOKS[status] : LOOKS.open
}

/**
 * The whole card is the label of a visually hidden checkbox, so a press on the card and the space
 * key both arrive at onPress through the input's change. The box is controlled: it stays as it was
 * until the caller passes another value for done.
 */
function EventItem({ event, done, onPress }: { event: TimelineEvent; done: boolean; onPress(): void }) {
  const { title, description, category, date } = event
  const { Glyph, ink, card } = lookOf(event, done)
  // Names the checkbox by the title alone. Without it, the label would also give it the category,
  // date and description as its name.
  const titleId = useId()
  const faded = done ? 'text-label-secondary line-through' : ''
  return (
    <li className="relative ps-5 pb-2 last:pb-0 not-last:before:absolute not-last:before:start-[0.4375rem] not-last:before:top-5 not-last:before:-bottom-3 not-last:before:w-px not-last:before:bg-border">
      <CircleDotGlyph aria-hidden className="absolute start-0 top-3 size-3.5 text-label-secondary" />
      {/* A link inside can still be followed: only a press beside it ticks the event. */}
      <label
        className={cn(
          'flex cursor-pointer items-start gap-2 rounded-lg border px-3 py-2 has-focus-visible:ring-3 has-focus-visible:ring-primary/25',
          card,
        )}
      >
        <input type="checkbox" className="sr-only" aria-labelledby={titleId} checked={done} onChange={onPress} />
        <Glyph aria-hidden className={cn('orvek-line-icon mt-0.5 shrink-0', ink)} />
        <span className="flex min-w-0 flex-1 flex-col gap-1">
          <span className="flex min-w-0 flex-wrap items-baseline gap-x-2 gap-y-1">
            <span id={titleId} className={cn('wrap-anywhere font-medium', faded)}>
              <RichContentInline source={title} />
            </span>
            {category && (
              <span
                title={category}
                className="max-w-40 truncate rounded-full bg-fill-secondary px-2 text-footnote text-label-secondary"
              >
                {category}
              </span>
            )}
          </span>
          {date && (
            <span className="flex min-w-0 items-center gap-1 text-footnote text-label-secondary">
              <ClockGlyph aria-hidden className="size-3.5 shrink-0" />
              <span className="wrap-anywhere min-w-0">{date}</span>
            </span>
          )}
          {description && (
            <span className={cn('wrap-anywhere text-callout', faded)}>
              <RichContentInline source={description} />
            </span>
          )}
        </span>
        <ChevronRightGlyph
          aria-hidden
          className="orvek-line-icon-xs mt-1 shrink-0 text-label-secondary max-sm:hidden rtl:-scale-x-100"
        />
      </label>
    </li>
  )
}
