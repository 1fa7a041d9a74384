import { LazyCodeBlock } from '../code/lazy-code-block'

export interface HtmlPageFenceProps {
  html: string
  isComplete?: boolean
  messageId?: string
  conversationId?: string
  artifactId?: string
  onCodeChange?(html: string): void
}

/** An HTML block of an answer. Pages aren't framed yet, so it shows the source. */
export function HtmlPageFence({ html, isComplete = true, onCodeChange }: HtmlPageFenceProps) {
  return <LazyCodeBlock code={html} language="html" isStreamActive={!isComplete} onCodeChange={onCodeChange} />
}
