/*
 * Plays a dictation with naps and state alone: `start` leads from rest to recording, `stop`
 * through transcribing to the written words and back to rest, and `close` goes to rest at once.
 * The speech is asked anew at each start and stop, so its words may change while a recording runs.
 */
import type { VoiceOptions, VoiceState } from '@quendal/design-system/writing-add-ons'
import { nap } from '@quendal/kit/nap'
import { useRef, useState } from 'react'

export interface PretendSpeech {
  readonly words: string
  /** How long it takes to begin, and to write down what it heard. */
  readonly startMs?: number
  readonly transcribeMs?: number
  /** Comes in place of words. */
  readonly error?: string
}

/** A `useVoice` add-on without a microphone: each recording has heard what the speech says by then. */
export function pretendRecorder(speech: () => PretendSpeech) {
  return function useVoice(options: VoiceOptions): VoiceState {
    const latest = useRef(options)
    // Renewed at each render, so a `stop` that has napped writes through the newest options.
    latest.current = options
    const [at, setAt] = useState<'rest' | 'recording' | 'transcribing'>('rest')
    const [error, setError] = useState<{ message: string } | null>(null)
    const [isAsking, setAsking] = useState(false)
    /** The number of the recording that still counts. */
    const run = useRef(0)

    async function start(): Promise<void> {
      setError(null)
      const { startMs = 0 } = speech()
      if (startMs > 0) await nap(startMs)
      run.current += 1
      setAt('recording')
    }
    async function stop(): Promise<void> {
      // Taken before the nap: if `close` raises the number from 1 to 2 meanwhile, `own` is still 1
      // and the words are dropped.
      const own = run.current
      setAt('transcribing')
      const { words, transcribeMs = 0, error: message } = speech()
      if (transcribeMs > 0) await nap(transcribeMs)
      if (own !== run.current) return
      if (message) setError({ message })
      else {
        const { getValue, writeValue, appendTranscript, join } = latest.current
        const text = getValue?.() ?? ''
        // Without a `join`, one space parts old and new unless the text is empty or ends in
        // whitespace: "Hello" and "you" give "Hello you".
        const joined = join?.(text, words) ?? `${text}${text && !/\s$/.test(text) ? ' ' : ''}${words}`
        writeValue?.(appendTranscript ? joined : words)
      }
      setAt('rest')
    }
    function close(): void {
      run.current += 1
      setAsking(false)
      setAt('rest')
      latest.current.onRequestClose?.()
    }

    return {
      microphone: options.enabled !== false,
      available: true,
      isRecording: at === 'recording',
      isTranscribing: at === 'transcribing',
      audioLevel: at === 'recording' ? 0.5 : 0,
      liveTranscript: '',
      error,
      onThisComputer: false,
      showProtectionDialog: isAsking,
      setShowProtectionDialog: setAsking,
      // A click while transcribing does nothing, so the words are not written twice.
      handleVoiceClick: () => (at === 'recording' ? stop() : at === 'rest' ? start() : undefined),
      startDictation: start,
      stopDictation: () => void stop(),
      // With `protect`, closing in the midst of a recording or transcription first asks, and
      // `confirmClose` then does it; at rest it closes directly.
      requestClose: () => (at !== 'rest' && options.protect ? setAsking(true) : close()),
      confirmClose: close,
      cancelClose: () => setAsking(false),
    }
  }
}
