interface MicrophoneNames {
  readonly isRecording: boolean
  /** What the field is called. */
  readonly label?: string | undefined
  /** A name of the caller's for starting. */
  readonly voiceLabel?: string | undefined
}

export function micAriaLabel({ isRecording, label, voiceLabel }: MicrophoneNames): string {
  if (isRecording) return label ? `Stop recording for ${label}` : 'Stop recording'
  return voiceLabel || (label ? `Start voice input for ${label}` : 'Start voice input')
}

/** An error message that also says what to do. */
export function retryWording(message: string): string {
  const sentence = message.trim()
  return /try again\.?$/i.test(sentence) ? sentence : `${sentence.replace(/\.$/, '')} — try again`
}
