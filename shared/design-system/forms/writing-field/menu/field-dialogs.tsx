// The dialogs of writing fields. They load when one is first opened.
import {
  AlertDialog,
  AlertDialogAction,
  AlertDialogCancel,
  AlertDialogContent,
  AlertDialogDescription,
  AlertDialogFooter,
  AlertDialogHeader,
  AlertDialogTitle,
} from '@quendal/design-system/alert-dialog'
import { buttonVariants } from '@quendal/design-system/button/button-variants'
import { Dialog, DialogContent, DialogTitle } from '@quendal/design-system/dialog'
import { BusyGlyph } from '@quendal/design-system/press/busy-glyph'
import type { VoiceState } from '@quendal/design-system/writing-add-ons'
import { CircleCheckGlyph } from '@quendal/icons/glyphs'
import type { ReactNode } from 'react'

export interface ExpandFieldDialogProps {
  open: boolean
  onOpenChange(open: boolean): void
  title: ReactNode
  children: ReactNode
}

/**
 * Keeps no open state of its own: a wish to close is only reported through `onOpenChange`, and the
 * caller must then change `open`. The content is a column in which the title keeps its height and
 * is cut off when too long, leaving the rest to `children`.
 */
export function ExpandFieldDialog({ open, onOpenChange, title, children }: ExpandFieldDialogProps) {
  return (
    <Dialog open={open} onOpenChange={onOpenChange}>
      <DialogContent size="xl" aria-describedby={undefined} className="flex flex-col gap-3">
        <DialogTitle className="shrink-0 truncate">{title}</DialogTitle>
        {children}
      </DialogContent>
    </Dialog>
  )
}

/**
 * `end` labels the button that confirms the close and thereby gives up the recording or
 * transcription.
 */
const RUNNING = {
  recording: {
    title: 'Recording in Progress',
    text: 'Your voice is currently being recorded. If you close now, the recording will be stopped and lost.',
    end: 'Stop Recording',
  },
  transcribing: {
    title: 'Transcription in Progress',
    text: 'Your voice recording is currently being transcribed. If you close now, the transcription will be lost.',
    end: 'End Transcription',
  },
}

/**
 * The voice state is passed whole, since the dialog reads its flags and also answers through its
 * methods.
 */
export interface VoiceProtectionDialogProps {
  voice: VoiceState
}

/** Asks before a recording is thrown away. */
export function VoiceProtectionDialogBody({ voice }: VoiceProtectionDialogProps) {
  // Recording wins should both flags be set. Undefined means that nothing runs, which can happen
  // while the dialog is open: if a transcription ends before the person answers, the next render
  // swaps the warning for the notice of completion.
  const running = voice.isRecording ? RUNNING.recording : voice.isTranscribing ? RUNNING.transcribing : undefined
  // Visibility follows `showProtectionDialog` alone, not whether something runs, so the dialog
  // doesn't vanish by itself when the work ends. While something runs there are two answers,
  // `cancelClose` to wait and `confirmClose` to give it up; afterwards only `confirmClose`
  // remains, now under the label Close.
  return (
    <AlertDialog open={voice.showProtectionDialog} onOpenChange={(open) => voice.setShowProtectionDialog(open)}>
      <AlertDialogContent>
        <AlertDialogHeader>
          <AlertDialogTitle row>
            {running ? <BusyGlyph className="size-4" /> : <CircleCheckGlyph className="size-4 text-success-ink" />}
            {running?.title ?? 'Voice Input Complete'}
          </AlertDialogTitle>
          <AlertDialogDescription>
            {running?.text ?? 'Your voice input has been processed successfully! You can now safely close this panel.'}
          </AlertDialogDescription>
        </AlertDialogHeader>
        <AlertDialogFooter>
          {running ? (
            <>
              <AlertDialogCancel onClick={() => voice.cancelClose()}>Cancel &amp; Wait</AlertDialogCancel>
              <AlertDialogAction
                className={buttonVariants({ variant: 'destructive' })}
                onClick={() => voice.confirmClose()}
              >
                {running.end}
              </AlertDialogAction>
            </>
          ) : (
            <AlertDialogAction onClick={() => voice.confirmClose()}>Close</AlertDialogAction>
          )}
        </AlertDialogFooter>
      </AlertDialogContent>
    </AlertDialog>
  )
}
