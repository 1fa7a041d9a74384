/*
 * Folds reasoning and protocol text under a header that opens and closes it. The three blocks
 * differ in title and text, and share Folded, which holds the only state: what the reader chose.
 */
import { DisclosureHeader } from '@quendal/design-system/disclosure'
import { type ReactNode, useId, useState } from 'react'
import { PlainText } from '../../../blocks/plain-faces/plain-text'
import type { BlockViewProps } from '../../view-props'

interface FoldedProps {
  title: string
  isStreaming?: boolean
  children: ReactNode
}

/** What most readers pass over. It stands open while it arrives. */
function Folded({ title, isStreaming = false, children }: FoldedProps) {
  // Undefined until the first click, which is different from false: the reader hasn't decided yet.
  const [chosen, setChosen] = useState<boolean>()
  // Without a choice the fold follows the stream, open while it runs and closed once it ends. A
  // click during the stream stores false, and from then on the end of the stream changes nothing.
  const isOpen = chosen ?? isStreaming
  const id = useId()
  return (
    <div className="my-2">
      <DisclosureHeader
        open={isOpen}
        size="sm"
        title={title}
        aria-controls={isOpen ? id : undefined}
        onClick={() => setChosen(!isOpen)}
      />
      {isOpen && (
        <div id={id} className="flex flex-col gap-2 border-border border-l pl-3 text-callout text-label-secondary">
          {children}
        </div>
      )}
    </div>
  )
}

export const ReasoningVisualization = (props: BlockViewProps['ReasoningVisualization']) => (
  <Folded title={props.isStreaming ? 'Thinking…' : 'Reasoning'} isStreaming={props.isStreaming}>
    <PlainText text={props.reasoningText} />
  </Folded>
)

export const ConsolidatedReasoningVisualization = ({
  reasoningTexts,
}: BlockViewProps['ConsolidatedReasoningVisualization']) => (
  <Folded title="Reasoning">
    {reasoningTexts.map((text, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: steps only come, and none keeps a state.
      <PlainText key={index} text={text} />
    ))}
  </Folded>
)

/**
 * An empty tag falls back to the general title too, so the header is never blank.
 */
export const ProtocolCard = ({ tag, content, isStreaming }: BlockViewProps['ProtocolCard']) => (
  <Folded title={tag || 'Protocol'} isStreaming={isStreaming}>
    <PlainText text={content} />
  </Folded>
)
