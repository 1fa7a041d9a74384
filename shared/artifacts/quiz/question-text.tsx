import { wrapBareTex } from '@quendal/rich-content/bare-tex'
import { markdownToPlainText } from '@quendal/rich-content/plain-text'
import { RichContentInline, type RichContentInlineProps } from '@quendal/rich-content/rich-content/rich-content-inline'

interface QuestionTextProps extends Pick<RichContentInlineProps, 'className' | 'links'> {
  text: string
}

/** A text of a quiz. Models often write formulas in it without any signs around them. */
export const QuestionText = ({ text, ...look }: QuestionTextProps) => (
  <RichContentInline source={wrapBareTex(text)} {...look} />
)

export const plainQuestionText = (text: string): string => markdownToPlainText(wrapBareTex(text))
