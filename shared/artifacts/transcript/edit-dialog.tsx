/*
 * Edits the speaker and text of one segment in a modal and hands the result to the parent as a
 * change. The fields work on local copies, so nothing leaves the dialog before `save`. Because
 * `segments` may have moved on while the dialog was open, `save` first looks the segment up again,
 * and when it can't be found the dialog stays open with a warning and the typed text.
 */
import { Button } from '@quendal/design-system/control-button'
import { Dialog, DialogContent, DialogFooter, DialogHeader, DialogTitle } from '@quendal/design-system/dialog'
import { ErrorActions } from '@quendal/design-system/errors'
import { LabeledField } from '@quendal/design-system/labeled-field'
import { ProInput, ProTextarea, type WritingTextarea } from '@quendal/design-system/writing-field'
import { EditableContextMenu } from '@quendal/rich-content/blocks/app-bindings/menus'
import { useRef, useState } from 'react'
import { markOf, placeOf, type SegmentChange } from './segment-changes'
import type { TranscriptSegment } from './transcript-segment'

interface EditDialogProps {
  segment: TranscriptSegment
  segments: readonly TranscriptSegment[]
  change(change: SegmentChange): void
  onClose(): void
}

const CHANGED = 'Segment changed. Not saved.'

/** The segment as it was, or another one with the same time and text. */
function targetOf(segments: readonly TranscriptSegment[], edited: TranscriptSegment): TranscriptSegment | undefined {
  // `placeOf` needs both the id and the hash of time and text to agree, and gives -1 otherwise.
  const place = placeOf(segments, markOf(edited))
  // Index -1 reads as undefined, which leads to the search by content. That finds a segment whose
  // id has changed; among several with equal time and text the first one wins.
  return segments[place] ?? segments.find(({ seconds, text }) => seconds === edited.seconds && text === edited.text)
}

export function EditDialog({ segment, segments, change, onClose }: EditDialogProps) {
  // The initial values are read on the first render only, so a later `segment` prop doesn't
  // overwrite what has been typed.
  const [text, setText] = useState(segment.text)
  const [speaker, setSpeaker] = useState(segment.speaker ?? '')
  const [isLost, setLost] = useState(false)
  const textarea = useRef<WritingTextarea>(null)

  function save(): void {
    // Text that is blank after trimming makes no change: both conditions below fail and the dialog
    // just closes.
    const written = text.trim()
    const target = targetOf(segments, segment)
    if (written && !target) {
      // Returning before `onClose` keeps the typed text on screen. Saving again repeats the search
      // in the `segments` of that moment.
      setLost(true)
      return
    }
    // The mark is taken from the segment found now, since a mark of the original would not match
    // after its id changed. An empty speaker is left out of the change, and `replacementOf` drops
    // the old speaker first, so clearing the field removes the name.
    if (written && target) change({ type: 'edit', of: markOf(target), text: written, ...(speaker && { speaker }) })
    onClose()
  }

  return (
    <Dialog open onOpenChange={(open) => open || onClose()}>
      <DialogContent size="lg">
        <DialogHeader>
          <DialogTitle>Edit Transcript Segment</DialogTitle>
        </DialogHeader>
        <div className="flex flex-col gap-4">
          <LabeledField label="Speaker (optional)" htmlFor="speaker">
            <ProInput
              id="speaker"
              placeholder="e.g. John Doe, Speaker A, Interviewer"
              value={speaker}
              onChange={({ target }) => setSpeaker(target.value)}
            />
          </LabeledField>
          <LabeledField label="Segment Text" htmlFor="segment-text">
            <EditableContextMenu
              sourceFeature="transcription"
              contentSource={{ type: 'raw' }}
              getTextarea={() => textarea.current}
              onTextReplace={setText}
              onTextInsertBefore={(added: string) => setText((now) => added + now)}
              onTextInsertAfter={(added: string) => setText((now) => now + added)}
            >
              <ProTextarea
                ref={textarea}
                id="segment-text"
                rows={15}
                value={text}
                onChange={({ target }) => setText(target.value)}
              />
            </EditableContextMenu>
          </LabeledField>
          <p className="text-callout text-label-secondary tabular-nums">Time: {segment.timecode}</p>
          {isLost && (
            <div role="alert" data-segment-changed="" className="flex items-center gap-2 text-callout text-warning-ink">
              {CHANGED}
              <ErrorActions message={CHANGED} state="guidance" />
            </div>
          )}
        </div>
        <DialogFooter>
          <Button variant="outline" onClick={onClose}>
            Cancel
          </Button>
          <Button variant="primary" onClick={save}>
            Save Changes
          </Button>
        </DialogFooter>
      </DialogContent>
    </Dialog>
  )
}
