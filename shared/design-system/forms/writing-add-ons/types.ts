export interface VoiceOptions {
  readonly enabled?: boolean
  readonly onRequestClose?: () => void
  readonly [option: string]: unknown
}

export interface VoiceState {
  readonly microphone: boolean
  readonly available: boolean
  readonly isRecording: boolean
  readonly isTranscribing: boolean
  readonly audioLevel: number
  readonly liveTranscript: string
  readonly showProtectionDialog: boolean
  handleVoiceClick(): void
  startDictation(): Promise<void>
  stopDictation(): void
  setShowProtectionDialog(show: boolean): void
  requestClose(): void
  confirmClose(): void
  cancelClose(): void
}

export type WritingFieldNotify = Readonly<Record<'error' | 'info' | 'success', (message: string) => void>>

/** What a host lends to writing fields. The record is open: a field may ask for parts that are not named here. */
export interface WritingFieldAddOns {
  readonly useVoice?: (options: VoiceOptions) => VoiceState
  readonly useFormatting?: (...args: unknown[]) => void
  readonly useOpenAudioSettings?: () => () => void
  readonly notify?: WritingFieldNotify
  readonly [addOn: string]: unknown
}
