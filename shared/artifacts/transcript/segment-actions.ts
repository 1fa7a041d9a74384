/*
 * Carries out what a person can do with one segment, and describes those actions for buttons and
 * the context menu. `segmentActions` builds the handlers from the callbacks it is given; each
 * description names its handler by key, and `segmentMenuSection` joins the two into rows. Merging
 * and deleting go out as changes that hold a mark of the segment, so `withChange` ignores them
 * once the segment differs.
 */
import { openConfirmDialog } from '@quendal/design-system/confirm'
import { CopyGlyph, Link2Glyph, MergeGlyph, PencilGlyph, ScissorsGlyph, Trash2Glyph } from '@quendal/icons/glyphs'
import { copyWithNotice } from '@quendal/kit/clipboard'
import { toast } from '@quendal/kit/notify'
import { pageOnWeb } from '@quendal/kit/page-on-web'
import type { ComponentType } from 'react'
import { markOf, type SegmentChange } from './segment-changes'
import type { TranscriptSegment } from './transcript-segment'

export interface SegmentActions {
  edit(segment: TranscriptSegment): void
  split(segment: TranscriptSegment): void
  merge(segment: TranscriptSegment): void
  remove(segment: TranscriptSegment): Promise<void>
  copy(segment: TranscriptSegment): Promise<void>
  copyLink(segment: TranscriptSegment): Promise<unknown>
}

/**
 * What the surroundings supply. Editing and splitting only open something here, whereas merging
 * and deleting send their change directly.
 */
interface Doors {
  change(change: SegmentChange): void
  openEditor(segment: TranscriptSegment): void
  openSplitter(segment: TranscriptSegment): void
  onCopied(segment: TranscriptSegment): void
}

const QUESTION = {
  title: 'Delete segment?',
  description: 'Are you sure you want to delete this segment?',
  confirmLabel: 'Delete',
  variant: 'destructive',
} as const

/** Where the page shows this moment of the recording. */
const linkTo = ({ seconds }: TranscriptSegment): string => `${location.href.split('#', 1)[0]}#t=${seconds}`

export const segmentActions = ({ change, openEditor, openSplitter, onCopied }: Doors): SegmentActions => ({
  edit: openEditor,
  split: openSplitter,
  // Names just the first of the two segments; `withChange` takes whichever follows it when the
  // change is applied.
  merge: (segment) => change({ type: 'merge', of: markOf(segment) }),
  async remove(segment) {
    // Nothing is sent unless the question is confirmed. The mark describes the segment the menu
    // was opened for, so if that one changes while the question is open, the deletion finds no
    // match and does nothing.
    if (await openConfirmDialog(QUESTION)) change({ type: 'delete', of: markOf(segment) })
  },
  async copy(segment) {
    // A failed copy ends here, so neither the message nor `onCopied` claims a success.
    if (!(await copyWithNotice(segment.text))) return
    toast.message('Copied to clipboard', { description: 'Copied to your clipboard' })
    onCopied(segment)
  },
  // The link replaces any fragment the page address already has: a segment at 65 seconds ends in
  // "#t=65".
  copyLink: (segment) => copyWithNotice(linkTo(segment), 'Timestamp link copied'),
})

interface SegmentAction {
  readonly id: string
  /** The name of the button. */
  readonly name: string
  /** The words in the menu. */
  readonly label: string
  readonly icon: ComponentType<{ className?: string }>
  /**
   * Being a key of `SegmentActions`, a misspelt or removed handler fails type checking instead of
   * a click.
   */
  readonly action: keyof SegmentActions
  /** The last segment has nothing to be merged with. */
  readonly needsNext?: boolean
  readonly destructive?: boolean
}

/**
 * The order here is the order of the rows in the menu.
 */
export const EDITING: readonly SegmentAction[] = [
  { id: 'segment-edit', name: 'Edit segment', label: 'Edit Segment', icon: PencilGlyph, action: 'edit' },
  { id: 'segment-split', name: 'Split Segment', label: 'Split Segment', icon: ScissorsGlyph, action: 'split' },
  {
    ...{ id: 'segment-merge', name: 'Merge with Next', label: 'Merge with Next', icon: MergeGlyph, action: 'merge' },
    needsNext: true,
  },
]
export const COPYING: SegmentAction = {
  ...{ id: 'segment-copy', name: 'Copy content', label: 'Copy content', icon: CopyGlyph, action: 'copy' },
}
const LINKING: SegmentAction = {
  id: 'segment-timestamp-link',
  name: 'Copy Timestamp Link',
  label: 'Timestamp Link',
  icon: Link2Glyph,
  action: 'copyLink',
}
/** Nothing where a link to the page would lead nowhere. */
export const linking = (): readonly SegmentAction[] => (pageOnWeb() ? [LINKING] : [])
export const DELETING: SegmentAction = {
  id: 'segment-delete',
  name: 'Delete Segment',
  label: 'Delete Segment',
  icon: Trash2Glyph,
  action: 'remove',
  destructive: true,
}

const line = (id: string) => ({ kind: 'separator', id })

/** The rows that the application's context menu shows for a segment. */
export function segmentMenuSection(segment: TranscriptSegment, isLast: boolean, actions: SegmentActions) {
  // The conditional spreads leave `disabled` and `destructive` out altogether where they don't
  // apply, so only merging can be disabled, and only on the last segment.
  const row = ({ id, label, icon, action, needsNext, destructive }: SegmentAction) => ({
    ...{ kind: 'item', id, label, icon },
    ...(needsNext && { disabled: isLast }),
    ...(destructive && { destructive }),
    // Some handlers return a promise and others nothing; `void` discards either, so the menu
    // doesn't wait for a result.
    onSelect: () => void actions[action](segment),
  })
  // `linking()` is asked each time the section is built, and its row simply falls away when it
  // gives none. Deletion comes last, behind a separator of its own.
  return {
    id: 'segment-actions',
    anchor: 'after-clipboard',
    items: [
      ...EDITING.map(row),
      line('segment-sep-copy'),
      row(COPYING),
      ...linking().map(row),
      line('segment-sep-delete'),
      row(DELETING),
    ],
  }
}
