import { toast } from '@quendal/kit/notify'
import { copyWithBody } from './copy-body'
import type { CopyFlavor } from './copy-flavor'

export interface CopyContent {
  /** The markdown, or what gives it when it is copied. */
  content: string | (() => string)
  /** In place of the built-in copy. Only false says that nothing was copied. */
  copy?(flavor: CopyFlavor): unknown
}

export const markdownOf = ({ content }: Pick<CopyContent, 'content'>): string =>
  typeof content === 'function' ? content() : content

/** Answers whether it was copied. Content that can't be written down is told by a notice. */
export async function copyOrTell(copy: () => Promise<boolean>): Promise<boolean> {
  try {
    return await copy()
  } catch (error) {
    console.error('rich-content: copying failed', error)
    toast.error('Nothing was copied')
    return false
  }
}

/** Answers whether it was copied. */
export const copyContent = (what: CopyContent, flavor: CopyFlavor): Promise<boolean> =>
  copyOrTell(async () => {
    if (what.copy) return (await what.copy(flavor)) !== false
    return copyWithBody((body) => body.copyRichContent(markdownOf(what), flavor, { inWords: body.inWords }))
  })
