/*
 * Shows a transcript with its toolbar, counts, list and dialogs, and holds the view state that
 * they share. Segments flow down to the list and the search; what a person does in a row comes
 * back through actions, which either calls change, opens a dialog or marks the row as copied. The
 * changes themselves are kept by the parent, which passes in new segments. Search runs over those
 * changed segments, while the counts use the transcript as it was read.
 */
import { Button } from '@quendal/design-system/control-button'
import { Switch } from '@quendal/design-system/control-switch'
import { Tabs } from '@quendal/design-system/control-tabs'
import { SearchField } from '@quendal/design-system/fields'
import { IconButton } from '@quendal/design-system/icon-button'
import {
  ArrowDownGlyph,
  ArrowUpGlyph,
  ClockGlyph,
  CopyGlyph,
  FileTextGlyph,
  ListGlyph,
  MessageSquareGlyph,
  Rows3Glyph,
  TextAlignJustifyGlyph,
} from '@quendal/icons/glyphs'
import { formatCount } from '@quendal/kit/format'
import { type ReactNode, useCallback, useEffect, useId, useMemo, useState } from 'react'
import { CopyDialog, type CopyFormat } from './copy-dialog'
import { EditDialog } from './edit-dialog'
import { type TranscriptSearch, useSearch } from './search'
import { segmentActions } from './segment-actions'
import type { SegmentChange } from './segment-changes'
import type { ViewMode } from './segment-item'
import { SegmentList } from './segment-list'
import { SplitDialog } from './split-dialog'
import { clockOf } from './timecode'
import { lastSecondOf, type ParsedTranscript, type TranscriptSegment, wordCountOf } from './transcript-segment'

/**
 * How long a row shows the check mark after copying.
 */
const COPIED_SHOWN_MS = 2000

/**
 * The visible label disappears on small screens, so the title and the aria label carry the name
 * there.
 */
const modeItem = (value: ViewMode, label: string, icon: ReactNode) => ({
  ...{ value, icon, title: label, ariaLabel: label },
  label: <span className="max-sm:hidden">{label}</span>,
})
const MODES = [
  modeItem('detailed', 'Detailed', <Rows3Glyph />),
  modeItem('compact', 'Compact', <ListGlyph />),
  modeItem('text-only', 'Text Only', <TextAlignJustifyGlyph />),
]

/**
 * Which dialog is open, and for which segment. Each opening replaces the whole object, so at most
 * one of them is set, and an empty object means that none is open.
 */
interface Dialogs {
  readonly edit?: TranscriptSegment
  readonly split?: TranscriptSegment
  readonly copy?: true
}

interface TranscriptViewerProps {
  /** The transcript as it was read. Its counts stay the same when segments are changed. */
  transcript: ParsedTranscript
  /** The segments with the person's changes. */
  segments: readonly TranscriptSegment[]
  change(change: SegmentChange): void
}

/** What was said, to be searched, copied and put right. */
export function TranscriptViewer({ transcript, segments, change }: TranscriptViewerProps) {
  const [showsTimecodes, setShowsTimecodes] = useState(true)
  const [mode, setMode] = useState<ViewMode>('detailed')
  const [dialogs, setDialogs] = useState<Dialogs>({})
  // The copy format and the snapping live here and not in their dialogs, which are unmounted on
  // closing and would forget the choice.
  const [format, setFormat] = useState<CopyFormat>('text-only')
  const [snapping, setSnapping] = useState({ toWord: true, toSentence: true })
  const [copiedId, showCopied] = useCopiedId()
  const search = useSearch(segments)
  const close = useCallback(() => setDialogs({}), [])
  const id = useId()
  // Must keep its identity between renders, or each memoized row would be drawn again whenever a
  // dialog opens or a letter is typed in the search. That holds as long as change is stable;
  // showCopied is, and so are React's state setters.
  const actions = useMemo(
    () =>
      segmentActions({
        change,
        // The dialog keeps the segment as it was when it opened, even if the list changes behind
        // it.
        openEditor: (edit) => setDialogs({ edit }),
        openSplitter: (split) => setDialogs({ split }),
        onCopied: (copied) => showCopied(copied.id),
      }),
    [change, showCopied],
  )
  return (
    <div className="flex flex-col gap-3">
      <div className="flex flex-wrap items-center gap-x-3 gap-y-2">
        <label htmlFor={id} className="flex items-center gap-2 text-callout">
          Show timecodes
          <Switch id={id} aria-label="Timecodes" checked={showsTimecodes} onCheckedChange={setShowsTimecodes} />
        </label>
        <SearchBar search={search} />
        <Tabs
          variant="capsule"
          aria-label="View"
          value={mode}
          onValueChange={(next) => setMode(next as ViewMode)}
          data={MODES}
        />
        <IconButton
          variant="outline"
          icon={CopyGlyph}
          tooltip="Copy all transcript text"
          onClick={() => setDialogs({ copy: true })}
        />
      </div>
      <Counts transcript={transcript} />
      {segments.length > 0 && <SegmentList {...{ segments, mode, showsTimecodes, search, copiedId, actions }} />}
      {dialogs.edit && <EditDialog {...{ segments, change }} segment={dialogs.edit} onClose={close} />}
      {dialogs.split && (
        <SplitDialog {...{ snapping, change }} segment={dialogs.split} onSnapping={setSnapping} onClose={close} />
      )}
      {dialogs.copy && <CopyDialog {...{ segments, format }} onFormat={setFormat} onClose={close} />}
    </div>
  )
}

/**
 * Remembers the copied segment's id for a short while. The id is wrapped in an object so that
 * copying the same segment again counts as a new state and restarts the timer: copied at 0 ms and
 * again at 1500 ms, the mark stays until 3500 ms. With a bare string, React would see no change
 * and the mark would go at 2000 ms.
 */
function useCopiedId() {
  const [copied, setCopied] = useState<{ readonly id: string }>()
  useEffect(() => {
    if (!copied) return
    const timer = setTimeout(() => setCopied(undefined), COPIED_SHOWN_MS)
    // Stops the old timer when another copy comes or the viewer is unmounted; otherwise it would
    // clear the newer mark too early.
    return () => clearTimeout(timer)
  }, [copied])
  // The callback is stable because the memoized actions depend on it.
  return [copied?.id, useCallback((id: string) => setCopied({ id }), [])] as const
}

/**
 * Keeps no state of its own: typing and moving go through the search object. The position is
 * stored from zero and shown from one, so the first of three matches reads 1/3.
 */
function SearchBar({ search }: { search: TranscriptSearch }) {
  const { term, matches, current, setTerm, go } = search
  const hasNone = matches.length === 0
  return (
    <div className="flex min-w-48 flex-1 items-center gap-1">
      <SearchField
        placeholder="Search transcript..."
        value={term}
        onChange={({ currentTarget }) => setTerm(currentTarget.value)}
      />
      {term !== '' && (
        <>
          <span role="status" className="text-footnote text-label-secondary tabular-nums">
            {current + 1}/{matches.length}
          </span>
          <Button
            variant="quiet"
            icon={<ArrowUpGlyph />}
            aria-label="Previous match"
            disabled={hasNone}
            onClick={() => go(-1)}
          />
          <Button
            variant="quiet"
            icon={<ArrowDownGlyph />}
            aria-label="Next match"
            disabled={hasNone}
            onClick={() => go(1)}
          />
        </>
      )}
    </div>
  )
}

/**
 * Sums up the segments once per array, since the memos depend on it alone. The time shown is the
 * second at which the last segment begins, or 0 when there are no segments.
 */
function Counts({ transcript: { segments } }: { transcript: ParsedTranscript }) {
  // Counts UTF-16 units, as the cut places do: "a😀b" adds 4.
  const characters = useMemo(() => segments.reduce((sum, { text }) => sum + text.length, 0), [segments])
  const words = useMemo(() => wordCountOf(segments), [segments])
  return (
    <div className="flex flex-wrap gap-x-4 gap-y-1 text-footnote text-label-secondary tabular-nums">
      <Count title="Total duration" icon={<ClockGlyph aria-hidden className="size-3.5" />}>
        {clockOf(lastSecondOf(segments))}
      </Count>
      <Count
        title="Number of transcript segments"
        icon={<MessageSquareGlyph aria-hidden className="size-3.5" />}
      >{`${segments.length} Segments`}</Count>
      <Count
        title="Total word count"
        icon={<FileTextGlyph aria-hidden className="size-3.5" />}
      >{`${formatCount(words)} Words`}</Count>
      <Count title="Total character count">{`${formatCount(characters)} Chars`}</Count>
    </div>
  )
}

/**
 * Takes a single string as its content, which is why the callers build number and unit in one
 * template.
 */
const Count = ({ title, icon, children }: { title: string; icon?: ReactNode; children: string }) => (
  <span title={title} className="inline-flex items-center gap-1">
    {icon}
    {children}
  </span>
)
