// What a writing field does in place of each add-on that the host did not register.
import { warnStandInOnce } from '../../base/host-fallback'
import type { VoiceOptions, VoiceState, WritingFieldNotify } from './types'

/**
 * The name is part of the key, so each missing add-on gets a warning of its own.
 */
export function warnMissingAddOn(name: string): void {
  warnStandInOnce(
    `writing-field:${name}`,
    `A writing field drew without its "${name}" add-on: the host did not register it in <WritingFieldAddOnsProvider addOns={{ ${name} }}>.`,
  )
}

export function doNothing(): void {}

/**
 * Warns only when voice was enabled, since a field that never asked for it lacks nothing.
 */
export function noVoice({ enabled, onRequestClose }: VoiceOptions = {}): VoiceState {
  if (enabled) warnMissingAddOn('useVoice')
  // There is no recording to lose, so requesting and confirming a close both go straight to the
  // caller.
  const close = () => onRequestClose?.()
  return {
    microphone: false,
    available: false,
    isRecording: false,
    isTranscribing: false,
    audioLevel: 0,
    liveTranscript: '',
    showProtectionDialog: false,
    handleVoiceClick: doNothing,
    startDictation: () => Promise.resolve(),
    stopDictation: doNothing,
    setShowProtectionDialog: doNothing,
    requestClose: close,
    confirmClose: close,
    cancelClose: doNothing,
  }
}

const warnNoAudioSettings = () => warnMissingAddOn('useOpenAudioSettings')

/**
 * Acts as a hook that returns one stable function; the warning comes when that function is called,
 * not on drawing.
 */
export const noAudioSettings = () => warnNoAudioSettings

const toConsole = (level: 'error' | 'info') => (message: string) => {
  warnMissingAddOn('notify')
  console[level](`[writing-field] ${message}`)
}

/**
 * The console has no level for success, so it goes out as info.
 */
export const consoleNotify: WritingFieldNotify = {
  error: toConsole('error'),
  info: toConsole('info'),
  success: toConsole('info'),
}
