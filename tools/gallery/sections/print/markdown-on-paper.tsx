/*
 * Renders one Markdown answer as a print page in two skins, and offers to print it in each. The
 * preview and the Print button are given the same ANSWER, skin and formOf, so the frame and the
 * paper start from the same input; the button adds a title, and the preview asks for print
 * actions. Below them stand the raw source and a hostile answer, which takes the preview's path
 * and has no button of its own.
 */
import { Button } from '@quendal/design-system/button'
import { renderMarkdownDocument } from '@quendal/print/markdown/markdown-page'
import type { PrintForm } from '@quendal/print/markdown/print-form'
import { printMarkdownWhenReady } from '@quendal/print/markdown/print-markdown'
import { HOSTILE_MARKDOWN } from '@quendal/rich-content/testing/hostile-markdown'
import { Example } from '../../example'
import { ANSWER, HOSTILE_ANSWER } from './markdown-answer'

export const title = 'Markdown on paper'

const DIAGRAM: PrintForm = {
  svg: '<svg xmlns="http://www.w3.org/2000/svg" width="420" height="60" font-family="sans-serif" font-size="14"><g fill="#eef2ff" stroke="#6366f1"><rect x="1" y="10" width="100" height="40" rx="8"/><rect x="160" y="10" width="100" height="40" rx="8"/><rect x="319" y="10" width="100" height="40" rx="8"/></g><path d="M101 30h58m101 0h58" stroke="#475569"/><g text-anchor="middle" fill="#1e293b"><text x="51" y="35">warm</text><text x="210" y="35">cold</text><text x="369" y="35">ice</text></g></svg>',
  alt: 'From warm over cold to ice',
}

/**
 * Chooses what stands on paper for a block by its type alone. A block of type 'mermaid' gets the
 * fixed DIAGRAM whatever its source says, 'chart' gets a notice in words, and another type, such
 * as 'table', gives undefined, which means no print form from here.
 */
const formOf = ({ type }: { readonly type: string }): PrintForm | undefined => {
  if (type === 'mermaid') return DIAGRAM
  return type === 'chart' ? { notice: 'This chart could not be prepared for print.' } : undefined
}

interface PaperProps {
  readonly skin: 'document' | 'article'
  readonly markdown: string
  readonly height: number
}

/** The page as it would be printed, in a frame that runs no scripts. */
function Paper({ skin, markdown, height }: PaperProps) {
  // The page is built as one string and handed over through srcDoc. With an empty sandbox the
  // frame has an origin of its own, so this component cannot measure the content inside; that is
  // why each caller passes a height in pixels.
  const page = renderMarkdownDocument(markdown, { skin, renderBlock: formOf, withPrintActions: true })
  return <iframe title={`On paper: ${skin}`} sandbox="" srcDoc={page} className="w-full bg-white" style={{ height }} />
}

export default function MarkdownOnPaper() {
  return (
    <>
      {(['document', 'article'] as const).map((skin) => (
        <Example
          key={skin}
          title={`The skin "${skin}"`}
          note="Press Print, and save a PDF."
          className="flex-col items-stretch"
        >
          <Button
            className="self-start"
            onClick={() =>
              void printMarkdownWhenReady(ANSWER, { skin, title: 'How a lake freezes', renderBlock: formOf })
            }
          >
            Print the {skin}
          </Button>
          <Paper skin={skin} markdown={ANSWER} height={3900} />
        </Example>
      ))}
      <Example title="Its source" className="items-stretch">
        <pre className="w-full whitespace-pre-wrap wrap-anywhere text-caption">{ANSWER}</pre>
      </Example>
      <Example title="A hostile answer" note="Nothing moves, and no box opens." className="flex-col items-stretch">
        <Paper skin="document" markdown={HOSTILE_ANSWER + HOSTILE_MARKDOWN} height={900} />
      </Example>
    </>
  )
}
