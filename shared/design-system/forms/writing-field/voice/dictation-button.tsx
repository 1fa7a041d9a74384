/*
 * Hands a field's dictation to its microphone button. The recorder's state comes from `voice`,
 * while the name and whether it is off or disabled come from the dictation, and an error is passed
 * as its message or null.
 */
import { Microphone } from './microphone'
import type { Dictation } from './use-dictation'

interface DictationButtonProps {
  dictation: Dictation
  tabIndex: number | undefined
  dense?: boolean
  quiet?: boolean
}

/** The microphone of a field, as its dictation stands. */
export function DictationButton({ dictation, ...looks }: DictationButtonProps) {
  const { voice } = dictation
  return (
    <Microphone
      {...looks}
      onMicClick={dictation.pressMicrophone}
      disabled={dictation.isDisabled}
      off={dictation.isOff}
      isRecording={voice.isRecording}
      isTranscribing={voice.isTranscribing}
      audioLevel={voice.audioLevel}
      error={voice.error?.message ?? null}
      micAriaLabel={dictation.label}
    />
  )
}
