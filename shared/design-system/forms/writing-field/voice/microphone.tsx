/*
 * Draws the microphone button in the look that fits the field and its state. The host's own button
 * comes first if the add-ons bring one; ours stands in when there is none or when the host's
 * fails. Ours has two forms, one that lies over the field and a quiet one for a row of buttons,
 * and both take the same props. Each checks for voice being off before it looks at transcribing,
 * errors and recording.
 */
import { flag } from '@quendal/design-system/attributes'
import { Button } from '@quendal/design-system/control-button'
import { HostBoundary } from '@quendal/design-system/host-boundary'
import { BusyGlyph } from '@quendal/design-system/press/busy-glyph'
import { type MicButtonProps, useWritingFieldAddOns } from '@quendal/design-system/writing-add-ons'
import { MicGlyph, MicOffGlyph } from '@quendal/icons/glyphs'
import { TapWrap } from '@quendal/tap-target'
import { retryWording } from './labels'

/** An error is shown once the recording is over, and until the next one. */
function shownError({ error, isRecording, isTranscribing }: MicButtonProps): string | undefined {
  // With "Network lost." the button is called "Network lost — try again". An empty message counts
  // as no error.
  return error && !isRecording && !isTranscribing ? retryWording(error) : undefined
}

/** The form for a row of quiet buttons. */
function QuietMicButton(props: MicButtonProps) {
  const { onMicClick, disabled, isRecording, isTranscribing, micAriaLabel, tabIndex, off } = props
  const error = shownError(props)
  // Off is marked with `aria-disabled` and not with `disabled`, so that the press still arrives
  // and the dictation can answer it with a notice.
  if (off) {
    const name = micAriaLabel || 'Voice off'
    return (
      <Button
        variant="quiet"
        icon={<MicOffGlyph />}
        data-voice="microphone"
        data-voice-off=""
        aria-disabled
        aria-label={name}
        title={name}
        tabIndex={tabIndex}
        // The press still says why.
        onInertPress={onMicClick}
      />
    )
  }
  // Some recorders write while they listen, and can be stopped all the same.
  const isFinishing = isTranscribing && !isRecording
  // Finishing hides every other name, and an error comes before the caller's label, so the reason
  // is read out where the button's name would be.
  const name = isFinishing
    ? 'Processing…'
    : error || micAriaLabel || (isRecording ? 'Stop recording' : 'Start voice input')
  return (
    <Button
      variant="quiet"
      icon={error ? <MicOffGlyph /> : <MicGlyph />}
      tone={isRecording ? 'primary' : error ? 'destructive' : undefined}
      badge={isRecording}
      pressed={isRecording || isTranscribing}
      data-voice="microphone"
      data-voice-error={flag(error)}
      aria-label={name}
      title={name}
      disabled={disabled || isFinishing}
      tabIndex={tabIndex}
      // It answers no promise: the button would be locked until the recording had begun, or ended.
      onClick={() => onMicClick()}
    />
  )
}

const MICROPHONE = (
  <>
    <path d="M12 19v3M19 10v2a7 7 0 0 1-14 0v-2" />
    <rect x={9} y={2} width={6} height={13} rx={3} />
  </>
)
const SLASHED_MICROPHONE = (
  <path d="M12 19v3M15 9.34V5a3 3 0 0 0-5.68-1.33M16.95 16.95A7 7 0 0 1 5 12v-2M18.89 13.23A7 7 0 0 0 19 12v-2M2 2l20 20M9 9v3a3 3 0 0 0 5.12 2.12" />
)

/** The form that lies over a field. */
function TapMicButton(props: MicButtonProps) {
  const { onMicClick, disabled, isRecording, isTranscribing, micAriaLabel, tabIndex, off, quiet } = props
  // From here on only the form over the field is left, so `quiet` needs no further check.
  if (quiet) return <QuietMicButton {...props} />
  const error = shownError(props)
  // Shared by the pressable states below. `disabled` is not part of it, because the off state has
  // to stay pressable to say why.
  const press = { variant: 'transparent', tabIndex, onClick: () => onMicClick() }
  if (off) {
    return (
      <TapWrap {...press} ariaLabel={micAriaLabel || 'Voice off'} className="text-disabled-foreground">
        {SLASHED_MICROPHONE}
      </TapWrap>
    )
  }
  // A status takes the button's place here, so nothing can be pressed until the transcript has
  // come. A recorder that transcribes while it records passes this by and keeps its stop button.
  if (isTranscribing && !isRecording) {
    return (
      <span role="status" aria-label="Transcribing" className="grid size-8 place-items-center text-muted-foreground">
        <BusyGlyph className="size-4" />
      </span>
    )
  }
  // The error becomes the button's name, and pressing it calls the same handler as the plain
  // microphone, which makes it the way to try again.
  if (error) {
    return (
      <TapWrap {...press} ariaLabel={error} disabled={disabled} tone="destructive">
        {SLASHED_MICROPHONE}
      </TapWrap>
    )
  }
  return (
    <TapWrap
      {...press}
      ariaLabel={micAriaLabel || (isRecording ? 'Stop recording' : 'Start voice input')}
      disabled={disabled}
      tone={isRecording ? 'primary' : 'muted'}
    >
      {MICROPHONE}
    </TapWrap>
  )
}

/** The host's microphone button, or ours. */
export function Microphone(props: MicButtonProps) {
  const { MicButton } = useWritingFieldAddOns()
  if (!MicButton) return <TapMicButton {...props} />
  // If the host's button throws while it is drawn, ours appears with the same props, so the
  // dictation can still be started and stopped.
  return (
    <HostBoundary what="microphone button" fallback={<TapMicButton {...props} />}>
      <MicButton {...props} />
    </HostBoundary>
  )
}
