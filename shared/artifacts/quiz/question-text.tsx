import { wrapBareTex } from '@quendal/rich-content/bare-tex'
import { markdownToPlainText } from '@quendal/rich-content/plain-text'
import { RichContentInline } from '@quendal/rich-content/rich-content/rich-content-inline'

/** A text of a quiz. Models often write formulas in it without any signs around them. */
export const QuestionText = ({ text, className }: { text: string; className?: string }) => (
  <RichContentInline source={wrapBareTex(text)} className={className} />
)

export const plainQuestionText = (text: string): string => markdownToPlainText(wrapBareTex(text))
