import type { ComponentType, ReactNode } from 'react'

/** A writing field as its menu and the host's add-ons see it. */
export interface FieldApi {
  readonly kind: 'textarea' | 'input'
  /** As drawn. */
  readonly text: string
  /** As it is at this moment. */
  getText(): string
  /** Answers whether the field now holds exactly this text. */
  write(text: string): boolean
  getSelection(): { readonly start: number; readonly end: number }
  getElement(): HTMLTextAreaElement | HTMLInputElement | null
  readonly addOnProps: Readonly<Record<string, unknown>>
  readonly showCopyButton: boolean
  /** Shows for a moment that the text was copied. */
  flashCopied(): void
}

export interface VoiceOptions {
  readonly enabled?: boolean
  /** Speech must not leave this computer. */
  readonly onThisComputer?: boolean
  readonly instanceId?: string
  readonly label?: string
  getValue?(): string
  /** Takes a transcript; false when it was not taken. */
  writeValue?(text: string): boolean
  /** Takes a transcript that arrives after its place was left. */
  writeValueAfterLeave?(text: string): void
  /** Adds transcripts to the text, instead of replacing it. */
  readonly appendTranscript?: boolean
  /** Puts a transcript behind the text, where the field has a way of its own. */
  join?(text: string, transcript: string): string
  /** Asks before a recording is thrown away. */
  readonly protect?: boolean
  readonly onRequestClose?: () => void
  readonly onTranscriptionComplete?: (text: string) => void
  readonly onTranscriptionError?: (message: string) => void
  readonly [option: string]: unknown
}

export interface VoiceState {
  readonly microphone: boolean
  /** Whether this screen can record. */
  readonly available: boolean
  readonly isRecording: boolean
  readonly isTranscribing: boolean
  readonly audioLevel: number
  readonly liveTranscript: string
  readonly error?: { readonly message: string } | null
  readonly showProtectionDialog: boolean
  /** The add-on's own dialogs, which the field draws. */
  readonly dialogs?: ReactNode
  /** Whether speech stays on this computer. */
  readonly onThisComputer?: boolean
  /** Starts or stops a recording. A promise settles when that is done. */
  handleVoiceClick(): unknown
  startDictation(): Promise<void>
  stopDictation(): void
  setShowProtectionDialog(show: boolean): void
  requestClose(): void
  confirmClose(): void
  cancelClose(): void
}

export interface MicButtonProps {
  onMicClick(): void
  readonly disabled?: boolean
  readonly isRecording: boolean
  readonly isTranscribing: boolean
  readonly micAriaLabel?: string
  readonly tabIndex?: number
  readonly error?: string | null
  /** Dictation on this computer was asked for, and there is none. */
  readonly off?: boolean
  /** The form for a row of quiet buttons. */
  readonly quiet?: boolean
  readonly dense?: boolean
  readonly audioLevel?: number
}

export interface FieldMenuAddOnProps {
  readonly field: FieldApi
  /** The field's own rows, ready drawn. */
  readonly ownRows?: ReactNode
  readonly trailingRows?: ReactNode
  close(): void
}

export interface TextStatsAddOn {
  readonly MenuItems: ComponentType<{ showsBar: boolean; onToggleBar(): void; onOpenPanel(): void }>
  readonly Panel: ComponentType<{ text: string; onBack(): void; onClose(): void }>
  readonly Bar: ComponentType<{ text: string }>
}

export type WritingFieldNotify = Readonly<Record<'error' | 'info' | 'success', (message: string) => void>>

/** The record is open: a field may ask for parts that are not named here. */
export interface WritingFieldAddOns {
  readonly useVoice?: (options: VoiceOptions) => VoiceState
  readonly useFormatting?: (...args: unknown[]) => void
  readonly useOpenAudioSettings?: () => () => void
  readonly notify?: WritingFieldNotify
  readonly MicButton?: ComponentType<MicButtonProps>
  readonly Menu?: ComponentType<FieldMenuAddOnProps>
  readonly menuHasItems?: (
    kind: FieldApi['kind'],
    addOnProps: FieldApi['addOnProps'],
    showCopyButton: boolean,
  ) => boolean | undefined
  /** Stands around the whole field. */
  readonly ContextMenu?: ComponentType<{ field: FieldApi; disabled?: boolean; children: ReactNode }>
  readonly TextStats?: TextStatsAddOn
  /** Further properties of a field that are the add-ons'. */
  readonly propNames?: readonly string[]
  readonly [addOn: string]: unknown
}
