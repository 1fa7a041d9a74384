import { toast } from '../../notices/notify'
import { createNotifyingCopier } from './notifying-copier'
import type { CopyNotify } from './text'
import { canWriteItems, textPart } from './write-items'

/** Where an embedding leaves parts of its own for what rich content draws. */
const ARTIFACT_RENDERERS = Symbol.for('quendal.rich-content.artifact-renderers')

/** Tells how a copy went, in the embedding's own way if it has one. */
export function notifyCopyResult(message: string, level: Parameters<CopyNotify>[1]): unknown {
  // Read without making the record: its owner makes it, with more in it than is known here.
  const renderers = Reflect.get(globalThis, ARTIFACT_RENDERERS) as { canvas?: { copyNotify?: CopyNotify } } | undefined
  const copyNotify = renderers?.canvas?.copyNotify
  if (copyNotify) return copyNotify(message, level)
  return level === 'error' ? toast.error(message) : toast.success(message)
}

/** The copy of every Copy button: it says when a text was not copied, and then offers to copy it by hand. */
export const copyWithNotice = createNotifyingCopier(notifyCopyResult)

interface ReadText {
  readonly text: string
  readonly successMessage: string
}

/** The same for a text that takes long to read. Called right in the press; fails where the reading fails. */
export async function copyWhenRead(read: Promise<ReadText>): Promise<void> {
  if (canWriteItems()) {
    // The write begins before the text is there: after a wait the browser would no longer see the person's press.
    const part = read.then(({ text }) => textPart(text))
    part.catch(() => {})
    try {
      await navigator.clipboard.write([new ClipboardItem({ 'text/plain': part })])
      notifyCopyResult((await read).successMessage, 'success')
      return
    } catch (error) {
      // Where the reading has failed, this throws its own reason.
      await read
      console.warn('A text that was still being read could not be copied', error)
    }
  }
  const { text, successMessage } = await read
  await copyWithNotice(text, successMessage)
}
