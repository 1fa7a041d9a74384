import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { isPromise } from '@quendal/design-system/press/outcome'
import { runReported } from '@quendal/design-system/press/run-reported'
import type { VoiceOptions, VoiceState, WritingFieldNotify } from '@quendal/design-system/writing-add-ons'
import { globalSlot } from '@quendal/kit/global-slot'
import { useState } from 'react'
import { micAriaLabel } from './labels'
import { preloadVoiceStrips } from './strips'

export interface VoicePlaceFacts {
  readonly place: unknown
  readonly onAway?: ((text: string) => void) | undefined
  readonly busy: boolean
  readonly recording: boolean
  readonly shownText: string
  stop(): void
  /** Whether somebody else takes the transcript. */
  claimed(): boolean
  onWithdrawn(message: string): void
}

export interface VoicePlace {
  /** The dictation belongs to another place than the one that the field shows. */
  readonly away: boolean
  /** Each answers whether it took the transcript. */
  write(text: string): boolean
  afterLeave(text: string): boolean
  /** Told of every start and stop. */
  press(work: unknown): void
}

/** The host's hook that keeps a recording with the place where it began. */
export type VoicePlaceRule = (facts: VoicePlaceFacts) => VoicePlace

export interface DictationProps {
  enableVoice?: boolean
  voiceLabel?: string
  /** Speech must not leave this computer. */
  voiceOnThisComputer?: boolean
  appendTranscript?: boolean
  protectTranscription?: boolean
  onRequestClose?(): void
  onTranscriptionComplete?(text: string): void
  onTranscriptionError?(message: string): void
  /** Takes the words that arrive after their place was left. */
  onDictationAfterLeave?(text: string): void
  /** Takes the words that arrive after their message was sent. */
  onLateTranscript?(text: string): void
  /** Every transcript is a late one. */
  voiceWritesAway?: boolean
  /** Where the field writes to now, such as a chat. */
  voicePlace?: unknown
  onDictationAway?(text: string): void
  voicePlaceRule?: VoicePlaceRule
}

export type DictationStart =
  { readonly started: true } | { readonly started: false; readonly reason: string; readonly message: string }

export interface DictationField {
  readonly id?: string | undefined
  readonly label?: string | undefined
  /** The field's name in the names of its buttons. */
  readonly buttonLabel?: string | undefined
  readonly disabled?: boolean | undefined
  readonly readOnly?: boolean | undefined
  readonly text: string
  getText(): string
  write(text: string): boolean
  useVoice(options: VoiceOptions): VoiceState
  readonly notify: WritingFieldNotify
  /** Whether a message has gone out without the words that are still to come. */
  isLate(): boolean
  isSendWaiting(): boolean
  /** Puts a transcript behind the text. Only a one-line field has a way of its own. */
  join?(text: string, transcript: string): string
}

const NO_LOCAL_MODEL = 'Voice needs the local speech model'

const staysHere: VoicePlaceRule = () => ({ away: false, write: () => false, afterLeave: () => false, press() {} })

function warnNoPlaceRule(): void {
  globalSlot('quendal.design-system.voice-place-warning', () => {
    console.error(
      'ProTextarea: `voicePlace` was given without `voicePlaceRule` (useVoicePlace), so a recording does not stay with its place (G1-104). Pass voicePlaceRule={useVoicePlace}.',
    )
    return true
  })
}

const silent = (voice: VoiceState): VoiceState => ({
  ...voice,
  isRecording: false,
  isTranscribing: false,
  audioLevel: 0,
  liveTranscript: '',
  error: null,
  handleVoiceClick() {},
  startDictation: () => Promise.resolve(),
})

/** Drives the host's recorder for one field. */
export function useDictation(props: DictationProps, field: DictationField) {
  const { enableVoice = true, voiceOnThisComputer = false, voicePlace, onDictationAway } = props
  const [starts, setStarts] = useState(0)
  // As with the add-ons' hooks, the choice of the first draw holds.
  const [usePlace] = useState(() => props.voicePlaceRule ?? staysHere)
  if (voicePlace !== undefined && onDictationAway && !props.voicePlaceRule) warnNoPlaceRule()

  function writeTranscript(text: string): boolean {
    const { onLateTranscript, voiceWritesAway } = latest.current.props
    if (onLateTranscript && (latest.current.field.isLate() || voiceWritesAway)) {
      onLateTranscript(text)
      return true
    }
    return latest.current.place.write(text) || latest.current.field.write(text)
  }
  function writeAfterLeave(text: string): void {
    if (!latest.current.place.afterLeave(text)) latest.current.props.onDictationAfterLeave?.(text)
  }

  const canType = !field.readOnly
  const answered = field.useVoice({
    enabled: enableVoice && canType,
    ...(voiceOnThisComputer && { onThisComputer: true }),
    ...(field.id !== undefined && { instanceId: field.id }),
    ...(field.label !== undefined && { label: field.label }),
    getValue: field.getText,
    writeValue: writeTranscript,
    ...((props.onDictationAfterLeave || onDictationAway) && { writeValueAfterLeave: writeAfterLeave }),
    appendTranscript: props.appendTranscript ?? true,
    ...(field.join && { join: field.join }),
    protect: props.protectTranscription ?? true,
    ...(props.onRequestClose && { onRequestClose: props.onRequestClose }),
    ...(props.onTranscriptionComplete && { onTranscriptionComplete: props.onTranscriptionComplete }),
    ...(props.onTranscriptionError && { onTranscriptionError: props.onTranscriptionError }),
  })
  const isOff = voiceOnThisComputer && answered.onThisComputer !== true
  const voice = isOff ? silent(answered) : answered
  const { isRecording, isTranscribing } = voice
  const isRunning = isRecording || isTranscribing

  const place = usePlace({
    place: voicePlace,
    onAway: onDictationAway,
    busy: isRunning,
    recording: isRecording,
    shownText: field.text,
    stop: voice.stopDictation,
    claimed: () => field.isSendWaiting() || props.voiceWritesAway === true || field.isLate(),
    onWithdrawn: field.notify.info,
  })
  const latest = useLatestRef({ props, field, place, voice })

  /** Counts a start until it has settled, however it does. */
  function countStart(work: unknown): void {
    if (!isPromise(work)) return
    setStarts((count) => count + 1)
    const settled = () => setStarts((count) => count - 1)
    work.then(settled, settled)
  }

  function pressMicrophone(): void {
    if (isOff) {
      field.notify.info(NO_LOCAL_MODEL)
      return
    }
    preloadVoiceStrips()
    const work = runReported(() => voice.handleVoiceClick())
    if (!isRunning) countStart(work)
    place.press(work)
  }

  function refusal(): { reason: string; message: string } | undefined {
    if (!enableVoice) {
      return refused('voice-disabled', 'Voice input is turned off for this field, so it cannot start dictating.')
    }
    if (field.disabled || field.readOnly) {
      return refused('field-disabled', 'This field is disabled, so it cannot start dictating.')
    }
    if (isOff) return refused('recorder-unavailable', NO_LOCAL_MODEL)
    if (!voice.microphone) {
      return refused('no-microphone', 'No microphone is available in this browser, so dictation cannot start.')
    }
    if (!voice.available) {
      return refused(
        'recorder-unavailable',
        'Voice recording is unavailable on this screen, so dictation cannot start.',
      )
    }
    if (isTranscribing && !isRecording) {
      return refused(
        'finalizing',
        'The last recording is still being transcribed. Wait for it to finish, then start again.',
      )
    }
    return undefined
  }

  async function startDictation(): Promise<DictationStart> {
    const refusedFor = refusal()
    if (refusedFor) {
      field.notify.error(refusedFor.message)
      props.onTranscriptionError?.(refusedFor.message)
      return { started: false, ...refusedFor }
    }
    preloadVoiceStrips()
    const work = voice.startDictation()
    countStart(work)
    place.press(work)
    await work
    return { started: true }
  }

  const voiceLabel = isOff ? NO_LOCAL_MODEL : voiceOnThisComputer ? 'Dictation (this computer)' : props.voiceLabel
  const isHere = enableVoice && !place.away
  const isStarting = starts > 0
  return {
    voice,
    isOff,
    isRunning,
    isAway: place.away,
    /** Where the field writes to now. */
    place: voicePlace,
    /** A running recording can always be stopped, whatever has become of the field. */
    isOffered: enableVoice && voice.microphone && (canType || isRunning),
    isDisabled: !isRecording && (!voice.microphone || Boolean(field.disabled) || isTranscribing),
    /** What a send has to wait for. */
    recording: isHere && isRecording,
    transcribing: isHere && isTranscribing,
    starting: isHere && isStarting,
    isBusy: isHere && (isRunning || isStarting),
    label: micAriaLabel({ isRecording, label: field.buttonLabel, voiceLabel }),
    pressMicrophone,
    startDictation,
  }
}

export type Dictation = ReturnType<typeof useDictation>

const refused = (reason: string, message: string) => ({ reason, message })
