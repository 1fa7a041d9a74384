/*
 * Lets a person choose where one segment is cut in two, with a preview of both parts. The place is
 * a single number, cut, which the slider sets through cutAt and the arrow keys set through
 * nextCut, both under the snapping that the parent holds. Nothing changes in the transcript until
 * Split is pressed, which sends one split change and closes the dialog.
 */
import { Button } from '@quendal/design-system/control-button'
import { Switch } from '@quendal/design-system/control-switch'
import { Dialog, DialogContent, DialogFooter, DialogHeader, DialogTitle } from '@quendal/design-system/dialog'
import { Slider } from '@quendal/design-system/slider'
import { type KeyboardEvent, type ReactNode, useId, useState } from 'react'
import { markOf, type SegmentChange } from './segment-changes'
import { cutAt, nextCut, type Snapping } from './segment-cut'
import type { TranscriptSegment } from './transcript-segment'

interface SplitDialogProps {
  segment: TranscriptSegment
  snapping: Snapping
  onSnapping(snapping: Snapping): void
  change(change: SegmentChange): void
  onClose(): void
}

/**
 * Keys that aren't listed, such as Home and End, give undefined and are left to the slider.
 */
const STEPS: Readonly<Record<string, 1 | -1>> = { ArrowRight: 1, ArrowUp: 1, ArrowLeft: -1, ArrowDown: -1 }

export function SplitDialog({ segment, snapping, onSnapping, change, onClose }: SplitDialogProps) {
  const { text } = segment
  // Starts at the middle without snapping: 11 characters give place 5. It still goes through
  // cutAt, which moves a place that would halve an emoji.
  const [cut, setCut] = useState(() =>
    cutAt(text, Math.floor(text.length / 2), { toWord: false, toSentence: false }, 0),
  )
  const id = useId()

  // Runs in the capture phase, before the slider gets the key. It goes from one allowed cut to the
  // next, not by one character: in "One. Two. Three" with both switches on, ArrowRight leads from
  // 4 to 9.
  function step(event: KeyboardEvent): void {
    const direction = STEPS[event.key]
    if (!direction) return
    event.preventDefault()
    setCut(nextCut(text, cut, direction, snapping))
  }
  function split(): void {
    // The new id is fixed within the change, so that applying the same change again gives the
    // second part the same id.
    change({ type: 'split', of: markOf(segment), cut, newId: `segment-split-${Date.now()}` })
    onClose()
  }

  return (
    <Dialog open onOpenChange={(open) => open || onClose()}>
      <DialogContent size="lg">
        <DialogHeader>
          <DialogTitle>Split Transcript Segment</DialogTitle>
        </DialogHeader>
        <div className="flex flex-col gap-4">
          <Preview title="Original Segment">{text}</Preview>
          <div className="flex flex-col gap-2">
            <span className="text-callout tabular-nums">Split Position: {cut} characters</span>
            <Slider
              aria-label="Split position"
              min={0}
              max={text.length}
              step={1}
              value={[cut]}
              onValueChange={([place = 0]) => setCut(cutAt(text, place, snapping, cut))}
              onKeyDownCapture={step}
            />
          </div>
          <div className="grid gap-4 sm:grid-cols-2">
            <Preview title="First Part">{text.slice(0, cut)}</Preview>
            <Preview title="Second Part">{text.slice(cut)}</Preview>
          </div>
          <div className="flex flex-wrap gap-x-6 gap-y-2 text-callout">
            <label htmlFor={`${id}mid-word`} className="flex items-center gap-2">
              <Switch
                id={`${id}mid-word`}
                checked={snapping.toWord}
                onCheckedChange={(toWord) => onSnapping({ ...snapping, toWord })}
              />
              Snap to word
            </label>
            <label htmlFor={`${id}mid-sentence`} className="flex items-center gap-2">
              <Switch
                id={`${id}mid-sentence`}
                checked={snapping.toSentence}
                onCheckedChange={(toSentence) => onSnapping({ ...snapping, toSentence })}
              />
              Snap to sentence
            </label>
          </div>
        </div>
        <DialogFooter>
          <Button variant="outline" onClick={onClose}>
            Cancel
          </Button>
          <Button variant="primary" onClick={split}>
            Split
          </Button>
        </DialogFooter>
      </DialogContent>
    </Dialog>
  )
}

/**
 * Keeps spaces as they are, so the place of the cut can be seen: "Hello world" cut at 6 shows
 * "Hello " with its space, which the split itself drops. The minimum height keeps the box of an
 * empty part from collapsing.
 */
const Preview = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className="flex min-w-0 flex-col gap-1">
    <h3 className="font-medium text-callout">{title}</h3>
    <p className="wrap-anywhere max-h-40 min-h-9 overflow-y-auto whitespace-pre-wrap rounded-lg bg-fill-secondary px-3 py-2 text-callout">
      {children}
    </p>
  </section>
)
