import { withNumbersInOrder } from '@quendal/kit/written-number/whole-numbers'
import { isPlainTitleText } from '@quendal/rich-content/blocks/header/plain-title'
import { RichContent } from '@quendal/rich-content/rich-content/rich-content'

/** A cell's markdown. Most cells have none, and are only text. */
export const CellText = ({ text, isStreaming }: { text: string; isStreaming?: boolean }) =>
  isPlainTitleText(text) ? (
    withNumbersInOrder(text)
  ) : (
    <RichContent level="inline" gfmCell source={text} isStreaming={isStreaming} />
  )
