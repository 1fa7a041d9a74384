import { runReported } from '@quendal/design-system/press'

/**
 * The handler of a press that only asks the desktop process for something. A failure is told in a notice. The button
 * gets no promise: its "done" mark would claim what has merely begun.
 */
export function reported(ask: () => unknown): () => void {
  return () => void runReported(ask)
}
