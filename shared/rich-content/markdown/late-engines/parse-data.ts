import type { VFile } from 'vfile'

declare module 'vfile' {
  /** What the steps of one parse note beside the tree. */
  interface DataMap {
    /** Something in the text waits for its engine, so the result is worth nothing once that has come. */
    mathPending: boolean
    emojiPending: boolean
    rawHtmlPending: boolean
    /** Something is drawn without its engine, since that has failed. */
    drawnWithoutEngine: boolean
  }
}

export type ParseFile = Pick<VFile, 'data'>

export const isPending = ({ data }: ParseFile): boolean =>
  Boolean(data.mathPending || data.emojiPending || data.rawHtmlPending)
