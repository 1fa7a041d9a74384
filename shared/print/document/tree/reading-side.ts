// Where lists, tables and quotes begin: at the side where most of their text does.
import { textDirection } from '@quendal/rich-content/prose-normaliser/text-direction'
import type { DocumentBlock } from './document-tree'
import { inlinesOf, withInnerBlocks } from './parts'
import { plainText } from './plain-text'

export const isTextFromRight = (text: string): boolean => textDirection(text) === 'rtl'

/** Whether letters say where the text begins. */
export const hasSideOfItsOwn = (text: string): boolean => /\p{L}/u.test(text)

export const areBlocksFromRight = (blocks: readonly DocumentBlock[]): boolean =>
  isTextFromRight(
    blocks
      .flatMap(withInnerBlocks)
      .map((block) => plainText(inlinesOf(block)))
      .join(' '),
  )
