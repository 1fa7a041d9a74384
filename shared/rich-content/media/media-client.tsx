import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use } from 'react'

/** The media to show: an address, a file of the platform, or an address of a known type. */
export type MediaRef =
  | string
  | { readonly file_id: string; readonly mime_type?: string; readonly version?: number | string }
  | { readonly url: string; readonly mime_type?: string }

export interface MediaResolution {
  /** The address to load. */
  readonly src: string
  /** With `blob` the bytes are read through the client, else the element loads the address itself. */
  readonly transport?: string
  /** Anybody may see it. */
  readonly isCdn?: boolean
  /** False when a failed load can't be mended. */
  readonly recoverable?: boolean
  /** A picture when neither `video` nor `audio`. */
  readonly kind?: string
}

export interface MediaBytes {
  readonly url: string
  readonly blob: Blob
  /** Frees the address. */
  release(): void
}

/** With `retry` the element loads once more; any other word declines. */
type RecoveryVerdict = string

export interface RecoveryAnswer {
  readonly verdict: RecoveryVerdict
  /** With `ephemeral` the server forgets its sessions when it starts again. */
  readonly secretSource?: string
  readonly status?: number
}

export interface HealAttempt {
  readonly lane: string
  readonly outcome: string
  readonly ms: number
  readonly status?: number
  readonly detail?: string
}

interface HealAnswer {
  /** The address that works instead. */
  readonly src?: string | null
  readonly healedBy?: string
  readonly attempts?: readonly HealAttempt[]
  readonly diagnosis?: string
  readonly summary?: string
}

/** Turns media into addresses and bytes, with the rights of the person. An embedding brings it. */
export interface MediaClient {
  /** Nothing when there is no media. It throws when the media can't be had. */
  resolve(ref: MediaRef): MediaResolution | null | undefined
  /** Why `resolve` threw, in a word. */
  classifyError(error: unknown): string
  /** Once more is known than at the first answer. */
  resolveWhenKnown?(ref: MediaRef): Promise<MediaResolution | null | undefined>
  getBlob(ref: MediaRef): Promise<MediaBytes>
  /** `attempt` counts from 1. */
  recoverLoadError(address: string, attempt: number): Promise<RecoveryVerdict | RecoveryAnswer>
  healLoadError?(ref: MediaRef, failed: { src: string; attempts: readonly HealAttempt[] }): Promise<HealAnswer>
  recoverBlobLoadError?(ref: MediaRef, attempt: number): Promise<RecoveryVerdict>
  fileNameOf?(ref: MediaRef): Promise<string | null | undefined>
}

const MediaClientContext = sharedContext<MediaClient | null>('quendal.media.client-context', null)

export function MediaProvider({ client, children }: { client: MediaClient; children?: ReactNode }) {
  return <MediaClientContext value={client}>{children}</MediaClientContext>
}

export const useOptionalMediaClient = (): MediaClient | null => use(MediaClientContext)

export function useMediaClient(): MediaClient {
  const client = useOptionalMediaClient()
  if (client) return client
  throw new Error(
    '@quendal/media: no MediaClient. Mount <MediaProvider client={...}> above every media surface (canonically wired to @quendal/files/client).',
  )
}
