import { toast } from '../notify'
import { createNotifyingCopier } from './notifying-copier'
import type { CopyNotify } from './text'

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
