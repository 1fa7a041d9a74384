import { useHidesSomething } from '@quendal/design-system/use-hides-something'
import type { ElementNodeProps, MarkdownComponents } from '@quendal/rich-content/element-components'
import { MarkdownCore } from '@quendal/rich-content/markdown-core'
import { type ComponentProps, type ReactNode, useRef } from 'react'
import { answerLines, formulaBlock, isSentence, proseWithMath } from './tex-texts'

const InlineElement = ({ node: _, ...props }: ComponentProps<'span'> & ElementNodeProps) => <span {...props} />

/** The text may stand in a paragraph or a heading, which can hold no blocks. */
const INLINE: MarkdownComponents = { p: InlineElement, div: InlineElement }

/** Words among which formulas may stand. */
export function MathText({ text }: { text: string }) {
  if (text === '') return null
  return (
    <span>
      <MarkdownCore preset="math" components={INLINE}>
        {proseWithMath(text)}
      </MarkdownCore>
    </span>
  )
}

/** One formula, in lines of its own. */
export function MathBlock({ tex }: { tex: string }) {
  if (tex.trim() === '') return null
  if (isSentence(tex)) return <MathText text={tex} />
  return <MarkdownCore preset="math">{formulaBlock(tex)}</MarkdownCore>
}

export function MathAnswer({ answer }: { answer: string }) {
  const lines = answerLines(answer)
  if (!lines) return <MathBlock tex={answer} />
  return lines.map((line, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: two lines may be the same, and none has a state.
    <div key={index}>
      <MathText text={line.trim()} />
    </div>
  ))
}

/** A long formula scrolls in it. */
export function FormulaBox({ className, children }: { className: string; children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null)
  const hidesSomething = useHidesSomething(box, 1)
  return (
    <div ref={box} tabIndex={hidesSomething ? 0 : undefined} className={`overflow-x-auto rounded-lg ${className}`}>
      {children}
    </div>
  )
}
