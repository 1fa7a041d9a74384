/*
 * Connects citations with players through one shared slot that holds two sets. A player joins with
 * `onAudioSeek` and then receives what `requestAudioSeek` sends, while the listeners belong to
 * `useHasAudioPlayer` and hear when players come or go. The session id travels apart from these,
 * by context.
 */
import { globalSlot } from '@quendal/kit/global-slot'
import { listen, tellEach } from '@quendal/kit/listeners'
import { sharedContext } from '@quendal/kit/shared-context'
import { use, useSyncExternalStore } from 'react'

interface AudioSeekRequest {
  readonly sessionId: string
  readonly sessionSeconds: number
  readonly endSeconds?: number
  readonly autoplay: true
}

type Player = (request: AudioSeekRequest) => void

const registry = () =>
  globalSlot('quendal.rich-content.audio-seek', () => ({
    players: new Set<Player>(),
    listeners: new Set<() => void>(),
  }))

const tellPlayersChanged = () =>
  tellEach(registry().listeners, '[rich-content] a listener of audio players threw', (listener) => listener())

/** For a player of recordings. */
export function onAudioSeek(player: Player): () => void {
  // The set changes before the listeners are told, here and on stopping, because they read its
  // size again when told.
  const stop = listen(registry().players, player)
  tellPlayersChanged()
  return () => {
    stop()
    tellPlayersChanged()
  }
}

/**
 * The request goes to each player whatever its `sessionId`, since nothing here compares it.
 */
export const requestAudioSeek = (request: AudioSeekRequest): void =>
  tellEach(registry().players, '[rich-content] an audio player threw at a citation', (player) => player(request))

/** Without a player nothing can be played. */
export const useHasAudioPlayer = (): boolean =>
  useSyncExternalStore(
    (listener) => listen(registry().listeners, listener),
    () => registry().players.size > 0,
    () => false,
  )

const AudioSessionContext = sharedContext<string | undefined>('@quendal/rich-content/audio-session', undefined)

/** Around content that belongs to one recording. */
export const AudioSessionProvider = AudioSessionContext

export const useAudioSession = (): string | undefined => use(AudioSessionContext)
