/*
 * Offers four choices for trying out how rich content gets its files: a client that works, a slow
 * one, one that fails and none. A blob is the same built-in SVG each time, so no network is
 * needed.
 */
import type { MediaClient } from '@quendal/rich-content/media/media-client'

const PICTURE = `<svg xmlns="http://www.w3.org/2000/svg" width="320" height="120">
<path fill="#8ab4f8" d="M0 0h320v120H0z"/><path fill="#34a853" d="M0 120 90 50l70 45 80-65 80 90z"/></svg>`
const SLOW_MS = 5000

const clientThatTakes = (ms: number): MediaClient => ({
  resolve: () => ({ src: 'https://files.example/picture', transport: 'blob' }),
  classifyError: String,
  async getBlob() {
    await new Promise((resolve) => setTimeout(resolve, ms))
    const blob = new Blob([PICTURE], { type: 'image/svg+xml' })
    const url = URL.createObjectURL(blob)
    // The object URL keeps the blob in memory until it is revoked, so whoever takes this has to
    // call `release`.
    return { url, blob, release: () => URL.revokeObjectURL(url) }
  },
  recoverLoadError: async () => 'declined',
})

const failing: MediaClient = {
  ...clientThatTakes(0),
  resolve() {
    // A bare string, so that `classifyError`, which is `String`, gives back exactly 'unknown'; an
    // Error would come out with 'Error: ' in front.
    throw 'unknown'
  },
}

/** What gives the platform's own files to the page. */
export const MEDIA_CLIENTS = new Map([
  ['working', { label: 'Files load', client: clientThatTakes(0) }],
  ['slow', { label: 'Files are slow', client: clientThatTakes(SLOW_MS) }],
  ['failing', { label: 'Files fail', client: failing }],
  ['away', { label: 'No media client', client: undefined }],
])
