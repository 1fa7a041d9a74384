import { ControlBadge } from '@quendal/design-system/badge'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { IconButton } from '@quendal/design-system/icon-button'
import { ClipboardCheckGlyph, ClockGlyph } from '@quendal/icons/glyphs'
import { toast } from '@quendal/kit/notify'
import { isSecondHalf } from '@quendal/kit/presses/double-press'
import { memo } from 'react'
import { foundParts } from './search'
import { COPYING, DELETING, EDITING, linking, type SegmentActions } from './segment-actions'
import { clockOf } from './timecode'
import type { TranscriptSegment } from './transcript-segment'

export type ViewMode = 'detailed' | 'compact' | 'text-only'

interface TranscriptSegmentItemProps {
  segment: TranscriptSegment
  mode: ViewMode
  showsTimecodes: boolean
  isLast: boolean
  isCopied: boolean
  /** The term that is searched for. */
  term: string
  /** `found` when the segment contains the term, `current` when the search is at this segment. */
  found: 'current' | 'found' | undefined
  actions: SegmentActions
}

const FOUND_LOOKS = { current: 'bg-primary/10 ring-1 ring-primary/40 ring-inset', found: 'bg-primary/5' }

/** One segment of a transcript, with all that can be done with it. */
export const TranscriptSegmentItem = memo((props: TranscriptSegmentItemProps) => {
  const { segment, mode, showsTimecodes, isLast, isCopied, term, found, actions } = props
  const { text, speaker, timecode, seconds } = segment
  const look = found && FOUND_LOOKS[found]
  const words = foundParts(text, term).map((part, place) =>
    part.isFound ? (
      // biome-ignore lint/suspicious/noArrayIndexKey: parts may be equal, and none keeps a state.
      <mark key={place} className="rounded-xs bg-warning/30 text-inherit">
        {part.text}
      </mark>
    ) : (
      part.text
    ),
  )
  if (mode === 'text-only') {
    return (
      <p dir="auto" className={cn('wrap-anywhere px-2 py-1', look)}>
        {words}
      </p>
    )
  }
  return (
    <div className={cn('group/segment @container relative px-2 py-2', look, !isLast && 'border-border border-b')}>
      <div className="-ms-2 flex min-h-8 flex-wrap items-center gap-2">
        {showsTimecodes && (
          <Button
            variant="quiet"
            icon={<ClockGlyph />}
            onClick={() => toast.message('Time selected', { description: clockOf(seconds) })}
          >
            {timecode}
          </Button>
        )}
        {speaker && <ControlBadge data-surface-value="speaker_list">{speaker}</ControlBadge>}
        {/* They stay where they are, so that nothing moves, and come for keyboard and finger, too. A narrow row has no
            room for them beside the speaker: there they come over it, or each row would begin with an empty line. */}
        <div className="@max-md:pointer-fine:absolute end-0 top-2 ms-auto flex rounded-md @max-md:pointer-fine:bg-popover opacity-0 focus-within:opacity-100 group-hover/segment:opacity-100 pointer-coarse:opacity-100">
          {[COPYING, ...EDITING, ...linking(), DELETING].map(({ id, name, icon, action, needsNext, destructive }) => (
            <IconButton
              key={id}
              icon={isCopied && action === 'copy' ? ClipboardCheckGlyph : icon}
              aria-label={name}
              title={name}
              disabled={needsNext && isLast}
              glyphTone={destructive ? 'destructive' : undefined}
              // A double press would merge the next two.
              onClick={(event) => isSecondHalf(event) || actions[action](segment)}
            />
          ))}
        </div>
      </div>
      <p dir="auto" className={cn('wrap-anywhere', mode === 'compact' && 'line-clamp-2')}>
        {words}
      </p>
    </div>
  )
})
TranscriptSegmentItem.displayName = 'TranscriptSegmentItem'
