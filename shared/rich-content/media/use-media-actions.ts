import { messageOf } from '@quendal/kit/message-of'
import { useState } from 'react'
import { type MediaRef, useMediaClient } from './media-client'
import { type MediaActionContext, mediaActionOf, useMediaHostPorts } from './media-host-ports'
import { resolutionOf } from './resolution-of'

interface MediaActionError {
  readonly kind: string
  readonly message: string
}

/** What the embedding can do with media, such as saving them. */
export function useMediaActions(ref: MediaRef | null | undefined, about: { fileName?: string; alt?: string } = {}) {
  const { actions } = useMediaHostPorts()
  const SharePopover = actions?.SharePopover
  const client = useMediaClient()
  const [busy, setBusy] = useState<string>()
  const [lastError, setLastError] = useState<MediaActionError>()
  const context: MediaActionContext | undefined = ref
    ? { ref, resolution: resolutionOf(client, ref), ...about }
    : undefined

  const isAvailable = (name: string): boolean =>
    context !== undefined &&
    (mediaActionOf(actions, name) !== undefined || (name === 'share' && SharePopover !== undefined))

  async function run(name: string): Promise<void> {
    const action = mediaActionOf(actions, name)
    if (!context || !action) return
    setBusy(name)
    setLastError(undefined)
    try {
      await action(context)
    } catch (error) {
      setLastError({ kind: name, message: messageOf(error) })
    } finally {
      setBusy(undefined)
    }
  }
  return { context, isAvailable, run, busy, lastError, SharePopover }
}
