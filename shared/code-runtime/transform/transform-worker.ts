import { transformFiles } from './transform-files'
import type { TransformRequest } from './worker-client'

self.addEventListener('message', ({ data: { id, files, entry, options } }: MessageEvent<TransformRequest>) => {
  self.postMessage({ id, result: transformFiles(files, entry, options) })
})

// The page waits for a first sign of life before it counts how long a source takes.
self.postMessage({})
