/*
 * Shows a modal in which a person picks one of three formats and copies the whole transcript in
 * it. The chosen format belongs to the parent: `onFormat` reports a choice, and the new `format`
 * comes back as a prop to drive the hint and the copied text. Only the success of the copy is
 * local state, and setting it starts the timer that closes the dialog.
 */
import { Button } from '@quendal/design-system/control-button'
import { Dialog, DialogContent, DialogFooter, DialogHeader, DialogTitle } from '@quendal/design-system/dialog'
import { RadioList } from '@quendal/design-system/radio-group'
import { ClipboardCheckGlyph } from '@quendal/icons/glyphs'
import { copyWithNotice } from '@quendal/kit/clipboard'
import { useEffect, useState } from 'react'
import type { TranscriptSegment } from './transcript-segment'

const FORMATS = {
  'text-only': { label: 'Text Only', line: 'Copies the plain text of the transcript.' },
  'with-timestamps': { label: 'With Timestamps', line: 'Copies text with timecodes [00:00].' },
  complete: {
    label: 'Complete (Speakers & Timestamps)',
    line: 'Copies updated text with timecodes and speaker labels.',
  },
}

export type CopyFormat = keyof typeof FORMATS

/**
 * `Object.entries` keeps the order in which the keys are written above, so that order is also the
 * order of the radio buttons.
 */
const OPTIONS = Object.entries(FORMATS).map(([value, { label }]) => ({ value, label }))
const DONE_SHOWN_MS = 1500

const written = ({ text, timecode, speaker }: TranscriptSegment, format: CopyFormat): string => {
  if (format === 'text-only') return text
  // A segment at 0:05 by Ann with the text "Hi" becomes "[0:05] Hi" with timestamps and "[0:05]
  // Ann: Hi" when complete. Without a speaker the complete form falls back to the first, so no
  // stray colon appears.
  return `[${timecode}]${format === 'complete' && speaker ? ` ${speaker}:` : ''} ${text}`
}

export const transcriptText = (segments: readonly TranscriptSegment[], format: CopyFormat): string =>
  segments.map((segment) => written(segment, format)).join('\n\n')

interface CopyDialogProps {
  segments: readonly TranscriptSegment[]
  format: CopyFormat
  onFormat(format: CopyFormat): void
  onClose(): void
}

export function CopyDialog({ segments, format, onFormat, onClose }: CopyDialogProps) {
  const [isCopied, setCopied] = useState(false)
  // The cleanup stops the timer when the dialog goes away early, so `onClose` isn't called a
  // second time. A parent that passes a new `onClose` while the timer runs starts the 1500 ms
  // again.
  useEffect(() => {
    if (!isCopied) return
    const timer = setTimeout(onClose, DONE_SHOWN_MS)
    return () => clearTimeout(timer)
  }, [isCopied, onClose])
  return (
    <Dialog open onOpenChange={(open) => open || onClose()}>
      <DialogContent>
        <DialogHeader>
          <DialogTitle>Copy Transcript</DialogTitle>
        </DialogHeader>
        <RadioList
          aria-label="What to copy"
          value={format}
          options={OPTIONS}
          onChange={(next) => onFormat(next as CopyFormat)}
        />
        <p className="min-h-10 text-callout text-label-secondary">{FORMATS[format].line}</p>
        <DialogFooter>
          <Button variant="outline" onClick={onClose}>
            Cancel
          </Button>
          <Button
            variant="primary"
            disabled={isCopied}
            icon={isCopied ? <ClipboardCheckGlyph /> : undefined}
            onClick={async () => setCopied(await copyWithNotice(transcriptText(segments, format)))}
          >
            {isCopied ? 'Copied!' : 'Copy to Clipboard'}
          </Button>
        </DialogFooter>
      </DialogContent>
    </Dialog>
  )
}
