import { messageOf } from '@quendal/kit/message-of'
import { fontFilesBeside } from '../fonts/fetch-font-file'
import { fontLoadersFrom } from '../fonts/font-loaders'
import { writeDocument } from './write-document'
import type { WritingAnswer, WritingRequest } from './write-in-worker'

const tell = (answer: WritingAnswer) => self.postMessage(answer)

/** Oftener nobody could read it. */
const BETWEEN_PAGES_MS = 500

/** Tells of pages now and then. */
function pageTeller(): (page: number) => void {
  let furthest = 0
  let toldAt = performance.now()
  return (page) => {
    furthest = Math.max(furthest, page)
    if (performance.now() - toldAt < BETWEEN_PAGES_MS) return
    toldAt = performance.now()
    tell({ at: 'page', page: furthest })
  }
}

async function write({ format, parts, page }: WritingRequest): Promise<void> {
  tell({ at: 'begun' })
  // A worker doesn't know by itself beside which page it works.
  const fonts = fontLoadersFrom(fontFilesBeside(() => page))
  try {
    const onNotice = (notice: Extract<WritingAnswer, { at: 'notice' }>['notice']) => tell({ at: 'notice', notice })
    tell({ at: 'written', written: await writeDocument(format, parts, { fonts, onNotice, onPage: pageTeller() }) })
  } catch (failure) {
    tell({ at: 'failed', message: messageOf(failure) })
  }
}

self.addEventListener('message', ({ data }: MessageEvent<WritingRequest>) => void write(data))
