/*
 * Draws Markdown as prose from left to right; a caller's own components replace the default ones,
 * because its props are spread after them.
 */
import { MarkdownCore, type MarkdownCoreProps } from '../markdown-core'
import { PROSE_BLOCK_ELEMENTS } from '../prose/block-elements'
import { proseWrapperClass } from '../prose/wrapper'

export default function ChatMarkdownImpl({ preset = 'chat', ...props }: MarkdownCoreProps) {
  return (
    <div dir="ltr" className={proseWrapperClass('ltr')}>
      <MarkdownCore components={PROSE_BLOCK_ELEMENTS} {...props} preset={preset} />
    </div>
  )
}
